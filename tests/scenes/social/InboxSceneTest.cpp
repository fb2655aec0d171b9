/*
 * Plays the inbox, the friend requests and the friend list on a simulated phone against a sample
 * server. A test first puts letters, limits or requests on the server's player, then opens a scene
 * and taps through it. It compares what stands on the screen with two records: server.player(),
 * which shows what the server has booked, and the client's own models, such as MessageModel and
 * FriendNewModel. Letters must be sent before the scene opens, because the tests find them by
 * their place in the list.
 */
#include "scenes/social/InboxScene.h"

#include <gmock/gmock.h>

#include "data/social/MessageDataManager.h"
#include "data/start/StartSync.h"
#include "db/models/AccountCache.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/FriendNewModel.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "sample/server/features/Mails.h"
#include "sample/server/features/People.h"
#include "scenes/social/FriendListScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

using sample::Mails;

namespace {

struct InboxSceneTest : FrameTest {
    InboxSceneTest() {
        addSampleRows();
        saveUser({{"max_fellow", 30}, {"max_character_total", 50}});
        // The tests count letters and tap rows by position, so letters other than their own would
        // upset both.
        server.player()->notes.erase("first_mails");
    }

    // Both ticket tests call this before saveUser, so that the limit they set is the last one
    // written.
    void synchroniseCharacters() {
        EXPECT_EQ(runToEnd([this](const AsyncCallback& done) {
                      StartSync::syncUserData(agent, done, true);
                  }),
                  ASYNC_RESULT_SUCCESS);
    }
    // The body is the title with "です。" behind it. The tests wait for that longer text to know that
    // a letter is open, since the title alone also stands in the list. Whatever is in "more" is
    // merged last and can replace a default, as the serial letter does with its message.
    int64_t send(const std::string& title, const sample::Json& gives,
                 sample::Json more = sample::Json::object()) {
        sample::Json mail = {{"title", title},
                             {"message", title + "です。"},
                             {"achievement", "航海のごほうび"},
                             {"already_read_message", "受け取り済みです。"},
                             {"gives", gives}};
        mail.update(more);
        return Mails::send(*server.player(), mail);
    }

    InboxScene* screen = nullptr;
};

// Five letters go out: one is taken singly, three together, and the expired one has to be left
// over.
TEST_F(InboxSceneTest, takesOneGiftThenAllOthers) {
    send("古いメール", sample::Json::array());
    send("コインの贈り物", {{"money", 0, 500}, {"item_limit_break", 1012, 2}});
    send("仲間の贈り物", {{"user_character", 7, 1}});
    // The time is on the scale of Clock::wallSeconds, so 1 lies far in the past.
    send("期限切れの贈り物", {{"limited_gacha_medal", 0, 9}}, {{"gift_expire_at", 1}});
    send("宝石の贈り物", {{"dpoint", 0, 3}});
    screen = open(new InboxScene);
    look("inbox");
    // It flashes over the age.
    EXPECT_THAT(untidyTexts(screen), testing::Each(testing::HasSubstr("受取期限切れ")));
    const int64_t jewels = server.player()->figure("dpoint");
    // The letter sent last stands at the top, so this opens the jewels.
    phone.tap(275, 350);
    EXPECT_TRUE(comesToShow("宝石の贈り物です。", 1));
    look("inbox-gift");
    EXPECT_EQ(server.player()->figure("dpoint"), jewels + 3);
    // The server's figure and the client's copy must both have grown by the three jewels.
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(), jewels + 3);
    goBack();

    tap(52, 94);
    look("inbox-all");
    tapText(phone, "はい");
    // Of the five letters the jewels are already read and the expired one is passed over, which
    // leaves 5 - 1 - 1 = 3. The old letter counts although it holds no gift.
    EXPECT_TRUE(comesToShow("3件のメールを受信しました。", 1));
    look("inbox-taken");
    goBack();
    look("inbox-read");
    // The one still unread is the expired letter.
    EXPECT_EQ(MessageModel::getUnreadMailCount(), 1);

    // The same spot now opens the expired letter, which can't be taken, but can be deleted after a
    // question.
    phone.tap(275, 350);
    EXPECT_TRUE(comesToShow("受け取り期限切れ", 1));
    look("inbox-expired");
    tap("ＯＫ");
    tap("はい");
    EXPECT_FALSE(isShown("期限切れの贈り物"));
    EXPECT_EQ(server.player()->figure("limited_gacha_medal"), 0);
}

TEST_F(InboxSceneTest, letsHimReadAndChooseWhichGiftHeTakes) {
    // In days this is 340,000 / 86,400 = 3.9, which the label rounds down to 3. The 80,800 seconds
    // above three full days keep the label steady however long the test takes.
    constexpr int64_t kAlmostFourDays = 340'000;
    send("メダルの贈り物", {{"limited_gacha_medal", 0, 9}},
         {{"gift_expire_at", Clock::wallSeconds() + kAlmostFourDays}});
    // The message given here replaces the default one. Its serial tag is what offers the choice,
    // while the line before it is shown as text.
    send("選べる贈り物", sample::Json::array(),
         {{"gift_type", "serial_campaign"},
          {"message", "どちらかを選ぼう。\n<serial=SWORD comment=\"剣\">"}});
    screen = open(new InboxScene);
    look("inbox-medals");
    EXPECT_TRUE(isShown("受取期限 残り 3日"));
    tap(275, 350);
    look("inbox-choice");
    EXPECT_TRUE(isShown("どちらかを選ぼう。"));
    tap(160, 251);
    // The test stops at the question, so nothing is chosen for good.
    EXPECT_TRUE(comesToShow("本当によろしいですか？"));
}

TEST_F(InboxSceneTest, aTicketCanBeUsedWithAFewCharactersTooMany) {
    const auto held = static_cast<int64_t>(server.player()->characters().size());
    ASSERT_GT(held, 0);
    synchroniseCharacters();
    // Puts the player one character over his limit, with an allowance of 5. If he held 12, the
    // limit would be 11, and the ticket must still lead to the search.
    saveUser({{"max_character_total", held - 1}, {"allowable_max_character_total_upper_limit", 5}});
    send("募集の招待状", {{"gacha_ticket", 1, 1}},
         {{"gift_type", "gacha_ticket"}, {"gift_item_target_id", 1}});
    screen = open(new InboxScene);
    tap(275, 350);
    look("inbox-ticket");
    tap("探す", 2);
    look("inbox-ticket-full");
    EXPECT_TRUE(comesToShow("仲間を探す"));
}

TEST_F(InboxSceneTest, saysNothingOfGiftsThatNoLetterBrought) {
    send("手紙だけ", sample::Json::array());
    screen = open(new InboxScene);
    tap(52, 94);
    tapText(phone, "はい");
    EXPECT_TRUE(comesToShow("1件のメールを受信しました。", 1));
    look("inbox-no-gifts");
    // Reads back the picture that look has just saved, so look has to come first.
    const auto picture = engine::Image::createFromFile(picturePath("frame-inbox-no-gifts"));
    ASSERT_TRUE(picture);
    // Where the gifts' black sheet would lie.
    EXPECT_NE(colorAt(*picture, 160, 260), "000000");
}

TEST_F(InboxSceneTest, answersFriendRequests) {
    sample::Player& me = *server.player();
    for (const int64_t id : {201, 202}) {
        sample::Player& other = me.world.player(id);
        // The request is made in the other player's name, and the path names the one who receives
        // it. It goes straight to the sample world, past the client, which learns of it when the
        // scene opens.
        EXPECT_EQ(me.world
                      .answer(other, {"POST",
                                      "/users/" + std::to_string(me.id()) + "/fellow_request",
                                      "",
                                      {{"sent_from", 101}},
                                      "",
                                      {}})
                      .status,
                  200);
    }
    screen = open(new FriendRequestsScene);
    lookTidy("requests");
    // The later request, that of 202, stands first, so it is accepted here and 201 is left to be
    // refused.
    tap(228, 348, 2);
    look("requests-accept");
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([&] { return sample::isFriend(me, me.world.player(202)); }, 20));
    phone.run(1);
    tap(268, 348);
    look("requests-refuse");
    tapText(phone, "はい");
    // A refusal makes no friend, so the test waits for the client's count of open requests to
    // reach zero.
    EXPECT_TRUE(
        phone.runUntil([] { return MessageModel::getUnapprovedFriendRequestCount() == 0; }, 20));
    phone.run(1);
    look("requests-none");
    EXPECT_TRUE(FriendModel::isExist(202));
    EXPECT_FALSE(sample::isFriend(me, me.world.player(201)));
}

// Each acceptance fetches the friends anew, to see whether there is room.
TEST_F(InboxSceneTest, allNewFriendsAreNew) {
    sample::Player& me = *server.player();
    // Starts without friends, so that the number of new ones can be compared with 1, 2 and 3.
    me.notes["friends"] = sample::Json::array();
    for (const int64_t id : {201, 202, 203}) {
        me.world.answer(me.world.player(id),
                        {"POST",
                         "/users/" + std::to_string(me.id()) + "/fellow_request",
                         "",
                         {{"sent_from", 101}},
                         "",
                         {}});
    }
    open(new FriendRequestsScene);
    for (const int count : {1, 2, 3}) {
        // An accepted request leaves the list and the next one moves up, so the same spot serves
        // three times.
        tap(228, 348, 2);
        ASSERT_TRUE(press("はい"));
        EXPECT_TRUE(phone.runUntil([&] { return FriendNewModel::getNewFriendNum() == count; }, 20));
        phone.run(1);
    }
    // The next start asks the server, which tells only of those since the last list.
    for (const bool isFresh : {false, true}) {
        // The first round uses what the client noted while accepting. The second empties the
        // caches and syncs, so that the same three must come from the server's answer.
        if (isFresh) {
            AccountCache::emptyAll();
            ASSERT_EQ(syncUserData(), ASYNC_RESULT_SUCCESS);
        }
        EXPECT_EQ(FriendNewModel::getNewFriendNum(), 3);
        open(new FriendListScene);
        look(isFresh ? "friends-new-later" : "friends-new");
        // Opening the list must not use up the mark of being new.
        EXPECT_EQ(FriendNewModel::getNewFriendNum(), 3);
        for (const int64_t id : {201, 202, 203}) {
            EXPECT_TRUE(FriendNewModel::isNewFriend(id)) << id;
        }
    }
}

// Whoever has to read news first reads it, and is where he was.
TEST_F(InboxSceneTest, showsImportantNewsFirst) {
    send("規約のお知らせ", sample::Json::array(), {{"type", 3}});
    send("おわびの宝石", {{"dpoint", 0, 5}}, {{"type", 4}});
    const int64_t jewels = server.player()->figure("dpoint");
    screen = new InboxScene;
    show(screen);
    EXPECT_TRUE(comesToShow("規約のお知らせです。", 1));
    look("news-temporary");
    // Going back doesn't get past the news: it has to be there again afterwards. It takes the
    // answer to its question to go on.
    goBack();
    EXPECT_TRUE(comesToShow("規約のお知らせです。"));
    look("news-stays");
    goBack();
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(comesToShow("はい", 1));
    look("news-delete");
    tapText(phone, "はい");
    EXPECT_TRUE(comesToShow("おわびの宝石です。", 1));
    look("news-gift");
    // Protecting the letter keeps it, whereas the first news was deleted. That is why one message
    // is left at the end, and its five jewels are booked all the same.
    tapText(phone, "保護");
    EXPECT_TRUE(comesToShow("メールの保護", 1));
    goBack(3);
    look("news-read");
    EXPECT_TRUE(
        phone.runUntil([&] { return server.player()->figure("dpoint") == jewels + 5; }, 20));
    EXPECT_EQ(MessageModel::getCount(), 1);
    EXPECT_FALSE(MessageModel::isImportantMessageExist());
    EXPECT_TRUE(comesToShow("おわびの宝石"));
}

// Also one of passing news, which the inbox doesn't show.
TEST_F(InboxSceneTest, keepsATicketThatCameWithImportantNews) {
    synchroniseCharacters();
    saveUser({{"max_character_total", 500}});
    for (const int type :
         {MessageModel::MESSAGE_TYPE_IMPORTANT_GIFT, MessageModel::MESSAGE_TYPE_IMPORTANT}) {
        SCOPED_TRACE(type);
        // The type is part of the title, so the second round can't mistake the first round's
        // letter, which is still kept, for its own.
        const std::string title = "招待状" + std::to_string(type);
        send(title, {{"gacha_ticket", 1, 1}},
             {{"type", type}, {"gift_type", "gacha_ticket"}, {"gift_item_target_id", 1}});
        screen = new InboxScene;
        show(screen);
        ASSERT_TRUE(comesToShow(title + "です。", 1));
        const bool isKept = type == MessageModel::MESSAGE_TYPE_IMPORTANT_GIFT;
        // The gift letter is protected and the plain news is confirmed and deleted, yet the ticket
        // must be in the inbox after both.
        EXPECT_TRUE(tapText(phone, isKept ? "保護" : "ＯＫ"));
        EXPECT_TRUE(press(isKept ? "ＯＫ" : "はい"));
        ASSERT_TRUE(
            phone.runUntil([this] { return RZScene<InboxScene>::current() == screen; }, 20));
        // The scene must be idle before the tap, or the tap could come too early to open the
        // letter.
        ASSERT_TRUE(phone.runUntil([this] { return !screen->isBusy(); }, 20));
        phone.run(1);
        phone.tap(275, 350);
        EXPECT_TRUE(comesToShow("探す"));
        EXPECT_EQ(isShown("保護解除"), isKept);
    }
    AccountCache::emptyAll();  // as at the next start
    EXPECT_FALSE(MessageModel::isImportantMessageExist());
}

// Nothing more is fetched then, so that the screen leads to them while it is still being made.
TEST_F(InboxSceneTest, showsTheNewsOfAFullBox) {
    // With the news that follows this makes 302 letters. The assertion below confirms that so many
    // do fill the box.
    constexpr int kTooMany = 301;
    for (int i = 0; i < kTooMany; ++i) {
        send("手紙", sample::Json::array());
    }
    send("規約のお知らせ", sample::Json::array(), {{"type", 3}});
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) {
                  MessageDataManager::syncMessages(agent, done);
              }),
              ASYNC_RESULT_SUCCESS);
    ASSERT_TRUE(MessageDataManager::isMessageBoxFull());
    // A plain scene to push the inbox from, since the way to the news has to work during that very
    // change of scenes.
    struct Harbour : RZNormalScene {};
    auto* const harbour = new Harbour;
    show(harbour);
    phone.run(0.1);
    harbour->pushScene(new InboxScene);
    EXPECT_TRUE(comesToShow("規約のお知らせです。"));
}

TEST_F(InboxSceneTest, goesOnWhenAFullDiskTakesNoMarkOfWhatWasRead) {
    const ExpectedErrors errors("MessageModel");
    send("古いお知らせ", sample::Json::array(), {{"type", 4}});
    screen = new InboxScene;
    show(screen);
    ASSERT_TRUE(comesToShow("古いお知らせです。", 1));
    // Makes every UPDATE of the message table fail, as a full disk would. It is set up after the
    // news has appeared, so that fetching and storing it still work.
    korveldb::KorvelDatabase::current->execute(
        "CREATE TRIGGER full BEFORE UPDATE ON Message_ BEGIN SELECT RAISE(ABORT, ''); END");
    EXPECT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return !MessageModel::isImportantMessageExist(); }, 20));
    phone.run(3);
    EXPECT_TRUE(comesToShow("古いお知らせ"));
    // A trigger stays in the schema until it is dropped.
    korveldb::KorvelDatabase::current->execute("DROP TRIGGER full");
}

// It was withdrawn while he read it.
TEST_F(InboxSceneTest, goesOnAfterNewsThatTheServerNoLongerKnows) {
    send("古いお知らせ", sample::Json::array(), {{"type", 4}});
    screen = new InboxScene;
    show(screen);
    ASSERT_TRUE(comesToShow("古いお知らせです。", 1));
    const auto news = MessageModel::getImportantMessage();
    ASSERT_EQ(news.size(), 1u);
    // Takes effect once the news is on the screen, so it is the report of having read it that gets
    // the 404.
    server.answer("/admin_gifts/" + std::to_string(news.front().adminGiftId.value()) +
                      "/read_important_notice.json",
                  {.status = 404});
    EXPECT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return !MessageModel::isImportantMessageExist(); }, 20));
    phone.run(3);
    EXPECT_TRUE(comesToShow("古いお知らせ"));
    // The refusal must not leave a popup in the player's way.
    EXPECT_FALSE(overlay.popup);
}

}  // namespace
