/*
 * Drives the alliance screens and their chat on a simulated phone, and checks the results on the
 * screen, in the phone's managers and in the sample server's world. Most tests begin with found(),
 * which creates the alliance directly on the server and then lets the phone learn of it;
 * openChat() builds on that and lays the chat over the alliance's island. Chat lines travel
 * through the LiveRoom singleton, which must be open before anything is posted. Some steps tap
 * fixed coordinates and so depend on the layout.
 */
#include <gmock/gmock.h>

#include <future>
#include <thread>

#include "data/social/AllianceChat.h"
#include "data/social/UserAllianceDataManager.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "litesql/DataSource.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "sample/server/features/Alliances.h"
#include "scenes/social/AllianceChatScene.h"
#include "scenes/social/AllianceListScene.h"
#include "scenes/social/AllianceMessageBar.h"
#include "scenes/social/AllianceTopScene.h"
#include "scenes/social/ChatInput.h"
#include "scenes/social/ChatLine.h"
#include "scenes/social/MemberListScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/alliance_top.h"
#include "text/common.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/TimeText.h"
#include "ui/widgets/StampPicker.h"

using sample::Alliances;
using sample::Player;
using testing::IsEmpty;

namespace {

struct AllianceScenesTest : FrameTest {
    AllianceScenesTest() {
        addSampleRows();
        // While it runs nobody may leave an alliance.
        litesql::deleteFrom<MstAssaultRumbleEventModel>();
        // The live chat has to talk to this test's own server, so the address is set before a room
        // is opened.
        phone.set("database", server.address() + "/realtime");
    }
    // The next test has a server of its own.
    ~AllianceScenesTest() override { LiveRoom::getInstance().setHome(""); }

    Player& me() { return *server.player(); }
    // Founds one of his own with three others.
    void found() {
        const int64_t id = Alliances::found(me(), "かもめ同盟", "のんびり航海しています。");
        for (const int64_t member : {201, 203}) {
            Player& player = me().world.player(member);
            // An alliance the sample player may already belong to is taken off before he joins
            // this one.
            player.notes.erase("alliance");
            Alliances::addMember(me().world, id, player);
        }
        // The founding went past the phone, so it has to fetch the alliance's id before a screen
        // can show it.
        EXPECT_EQ(run([&](const AsyncCallback& done) {
                      UserAllianceDataManager::getInstance().syncAllianceId(agent, done);
                  }),
                  ASYNC_RESULT_SUCCESS);
    }
    // Opens it over the alliance's island, and answers the latter.
    AllianceTopScene* openChat() {
        // Marked as shown beforehand, so that the notice does not stand in the way of the taps
        // that follow.
        UserConditionModel::updateShowedAllianceChatDisclaimerNoticeFlag(true);
        auto* const island = open(new AllianceTopScene);
        island->pushScene(new AllianceChatScene(Alliances::of(me()), {}, false));
        EXPECT_TRUE(phone.runUntil([] { return LiveRoom::getInstance().isOpen(); }, 20));
        phone.run(1);
        return island;
    }
    // Only fills the input field; the line is sent by a separate tap at 298, 25, which lets a test
    // change something in between.
    void write(const std::string& text) {
        tap(120, 25, 0.3);
        phone.enterText(text);
        phone.run(1);
    }
};

TEST_F(AllianceScenesTest, showsTheOwnOneWithItsMembers) {
    found();
    open(new AllianceTopScene);
    EXPECT_TRUE(comesToShow("みなと"));
    lookTidy("alliance-island");
    tap(25, 453);
    look("alliance-edit");
    tap("海賊同盟情報を編集");
    look("alliance-texts");
    goBack();
    tap(30, 218, 2);
    look("alliance-members");
    EXPECT_TRUE(press("みなと"));
    look("alliance-member");
    tap("除名する");
    tap("除名する");
    look("alliance-remove");
    tapText(phone, "除名する");
    EXPECT_TRUE(comesToShow("このユーザーを同盟から除名しました", 1));
    goBack(2);
    EXPECT_FALSE(isShown("みなと"));
    // The removal is checked at both ends: the name is gone from the list, and the server gives 0,
    // no alliance, for player 201.
    EXPECT_EQ(Alliances::of(me().world.player(201)), 0);
}

TEST_F(AllianceScenesTest, tellsItsMessageWhileAFingerRestsOnTheBar) {
    auto* const screen = show(new Screen);
    screen->getBaseLayer()->addChild(AllianceMessageBar::create("八時に出航する", kNoonInJapan));
    phone.run(0.5);
    // The expected text is made from the same moment the bar was given, in the format of the
    // alliance's own resources.
    const std::string written = UtilityForDateTime::secondToTimeStr(
        kNoonInJapan, rzresource::alliance_top::DATE_FORMAT.get());
    // Beginning and end of the touch are sent apart, because the time is to be seen only between
    // them.
    phone.touchBegan(0, 160, 65);
    phone.run(0.5);
    look("alliance-message");
    EXPECT_TRUE(isShown(written));
    phone.touchEnded(0, 160, 65);
    phone.run(0.5);
    EXPECT_FALSE(isShown(written));
}

// What stands in the confirmation is what is saved.
TEST_F(AllianceScenesTest, changesNothingWhileItAsksForConfirmation) {
    found();
    open(new AllianceTopScene);
    tap(25, 453);
    tap("海賊同盟情報を編集");
    tap("ＯＮ", 0.5);
    tap("確認する", 1.5);
    look("alliance-confirm");
    ASSERT_TRUE(isShown("保存"));
    // Reads the picture that the last look("alliance-confirm") has written, so that call must come
    // first each time. For each label it takes the colour 24 to the left and 8 further along y,
    // where the mark of the choice is; a label that is not found counts as "?".
    const auto colors = [] {
        const auto picture = engine::Image::createFromFile(picturePath("frame-alliance-confirm"));
        std::string lit;
        for (const char* const text : {"ＯＮ", "ＯＦＦ"}) {
            const auto place = placeOf(text);
            lit += place ? colorAt(*picture, place->x - 24, place->y + 8) : "?";
        }
        return lit;
    };
    const std::string shown = colors();
    tap("ＯＦＦ", 0.5);
    look("alliance-confirm");
    // The tap on the other choice must have no effect here, so the marks keep the colours they had
    // before it.
    EXPECT_EQ(colors(), shown);
}

TEST_F(AllianceScenesTest, listsWhoFightsInTheArenasEvent) {
    found();
    me().world.player(203).notes["arena"]["event"] = {
        {"used", 1}, {"day", 0}, {"level", 3}, {"best", 1200}};
    auto* const home = open(new AllianceTopScene);
    home->pushScene(
        new MemberListScene(MemberListScene::inArenaEvent([] { return new AllianceTopScene; })));
    EXPECT_TRUE(comesToShow("みなと", 1));
    lookTidy("alliance-event");
    goBack(2);
    // The way back must end at the very scene that was opened first, not at another one made by
    // the function given to the list.
    EXPECT_EQ(RZScene<AllianceTopScene>::current(), home);
}

TEST_F(AllianceScenesTest, listsAlliancesAndAsksOne) {
    Alliances::found(me().world.player(201), "夕凪団", "夕方に集まります。");
    Alliances::found(me().world.player(203), "朝焼け団", "朝に集まります。");
    open(new AllianceListScene);
    lookTidy("alliances");
    tap("夕凪団");
    look("alliances-menu");
    tap("加入申請する");
    look("alliances-ask");
    tapText(phone, "申請する");
    EXPECT_TRUE(comesToShow("上記の海賊同盟に加入申請を出しました", 1));
    look("alliances-asked");
    goBack(2);
    look("alliances-requested");
    // One at a time.
    tap("朝焼け団");
    tap("加入申請する");
    look("alliances-ask-other");
    // A "no" leads back to the menu.
    goBack();
    EXPECT_TRUE(isShown("加入申請する"));
}

// A phone with a wrong clock has written a line for the day after tomorrow.
TEST_F(AllianceScenesTest, marksTheChatWhateverTimeALineCarries) {
    constexpr int64_t kSecond = 1'000'000;
    // The clock and the chat count in microseconds, while kNoonInJapan is in seconds.
    constexpr int64_t kNow = kNoonInJapan * kSecond;
    found();
    AllianceChat& chat = AllianceChat::getInstance();
    const LiveRoom& room = LiveRoom::getInstance();
    ASSERT_TRUE(phone.runUntil([&] { return room.isOpen(); }, 20));
    // Posts a line with the clock held at the given time and waits until the room has it.
    // Afterwards the clock stands at that time, but at most a minute after noon: a line from 48
    // hours ahead is thus looked at from 12:01, one from noon at noon.
    const auto say = [&](int64_t time) {
        Clock::hold(time);
        const size_t before = room.messages().size();
        chat.postText("やあ", [](bool) {});
        EXPECT_TRUE(phone.runUntil([&] { return room.messages().size() > before; }, 20));
        Clock::hold(std::min(time, kNow + kSecond * 60));
    };
    // A line from so far ahead neither counts as unread nor hides later ones. If its time were
    // remembered as the last one read, the lines at noon and 30 seconds later could not count as
    // new.
    say(kNow + 48 * 3600 * kSecond);
    EXPECT_FALSE(chat.hasUnread());
    say(kNow);
    EXPECT_TRUE(chat.hasUnread());
    chat.noteShown();
    EXPECT_FALSE(chat.hasUnread());
    say(kNow + kSecond * 30);
    EXPECT_TRUE(chat.hasUnread());
}

TEST_F(AllianceScenesTest, marksNothingThatWasReadInTheChat) {
    found();
    auto* const island = openChat();
    // Counts the visible children of the home button in the footer. The button may have others
    // besides the mark for the chat, so the tests compare with an earlier count instead of
    // expecting a fixed number.
    const auto countMarks = [island] {
        const auto* home = island->getCommonMenu()->getFooter().getButton(FOOTER_MENU_HOME);
        return std::ranges::count_if(home->getChildren(),
                                     [](const auto& mark) { return mark->isVisible(); });
    };
    const auto before = countMarks();
    AllianceChat::getInstance().postText("ただいま", [](bool) {});
    EXPECT_TRUE(comesToShow("ただいま"));
    // The island below the open chat gets its mark as the line arrives; going back must take it
    // away again.
    EXPECT_GT(countMarks(), before);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<AllianceTopScene>::current(); }, 5));
    phone.run(1);
    EXPECT_EQ(countMarks(), before);
}

// The answer may never come.
TEST_F(AllianceScenesTest, letsGoWhoeverWaitsForTheChat) {
    found();
    openChat();
    write("もしもし");
    SharedDatabase& database = server.world().database;
    std::promise<void> isOver;
    // This thread holds up a change to the database until the promise is kept, so that the line
    // sent below stays without an answer. The value itself goes back unchanged.
    std::thread silence([&] {
        database.change("silence", [&](const std::string& value) {
            isOver.get_future().wait();
            return value;
        });
    });
    tap(298, 25);
    phone.backKey();
    // EXPECT and not ASSERT: an early return would destroy a thread that has not been joined,
    // which ends the whole program.
    EXPECT_TRUE(phone.runUntil([] { return RZScene<AllianceTopScene>::current(); }, 5));
    // Must come before join(), which would otherwise wait for ever.
    isOver.set_value();
    silence.join();
}

TEST_F(AllianceScenesTest, tellsWhoeverPostsWithoutALine) {
    found();
    openChat();
    write("もしもし");
    // The connection goes only after the chat has opened and the text is typed, so it is the
    // sending that fails.
    phone.set("realtime", "offline");
    phone.tap(298, 25);
    EXPECT_TRUE(comesToShow("チャットは現在利用できません", 1));
    look("alliance-chat-offline");
    phone.set("realtime", "well");
    tapText(phone, rzresource::common::OK_STR);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<AllianceTopScene>::current(); }, 5));
}

// Another member's game may have been changed.
TEST_F(AllianceScenesTest, showsOnlyTheBeginningOfAnEndlessLine) {
    RoomMessage message;
    // The height stays below 1000 even for 100,000 letters, so one line cannot stretch the list
    // without end.
    message.json = JsonTree("{\"text\":\"" + std::string(100'000, 'a') + "\"}");
    EXPECT_LT(ChatLine::measure(message), 1000);
}

TEST_F(AllianceScenesTest, countsTheRowsOfAText) {
    // A line break opens a new row even if nothing follows, so "a\n" has 2, but an empty text has
    // none. A hundred letters fill 4 rows, which means that between 25 and 33 of them fit into
    // one.
    const std::pair<std::string, int> cases[] = {
        {"", 0}, {"a", 1}, {"a\n\na", 3}, {"a\n", 2}, {"\na", 2}, {std::string(100, 'a'), 4}};
    for (const auto& [text, rows] : cases) {
        EXPECT_EQ(ChatInput::countRows(text), rows) << text;
    }
}

TEST_F(AllianceScenesTest, chats) {
    found();
    openChat();
    write("こんにちは！");
    look("alliance-chat-text");
    phone.tap(298, 25);
    EXPECT_TRUE(phone.runUntil([] { return !LiveRoom::getInstance().messages().empty(); }, 20));
    phone.run(2);
    lookTidy("alliance-chat");
    EXPECT_TRUE(comesToShow("こんにちは！"));
    // His own line arrived while the chat was open, so it is already read.
    EXPECT_FALSE(AllianceChat::getInstance().hasUnread());

    // The stamps go when he taps beside them, or types.
    const auto* const chat = RZScene<AllianceChatScene>::current();
    tap(258, 25);
    look("alliance-chat-stamps");
    EXPECT_TRUE(LessonTargets::findBelow<StampPicker>(*chat));
    tap(160, 300);
    EXPECT_FALSE(LessonTargets::findBelow<StampPicker>(*chat));
    tap(258, 25);
    EXPECT_TRUE(LessonTargets::findBelow<StampPicker>(*chat));
    // Touching the input field and typing is the second way to close the stamps, so they were
    // opened again just before.
    tap(120, 190, 0.3);
    phone.enterText("また明日");
    phone.run(1);
    EXPECT_FALSE(LessonTargets::findBelow<StampPicker>(*chat));
    look("alliance-chat-typed");
}

}  // namespace
