/*
 * Drives the crew editor by taps and drags and checks that the phone's decks and the server's
 * player end up with the same crew. Edits go into DeckManager at once and to the server by
 * /decks/bulk_update when the player leaves, so idAt shows the phone's side and crew(1) the
 * server's. Deck 0 on the phone is crew 1 on the server, and slot 0 is the captain's. Other tests
 * refuse that save, delay it or empty the memory in between, and check that the crew is kept and
 * still counts as unsaved.
 */
#include "scenes/deck/CrewEditor.h"

#include <gmock/gmock.h>

#include <thread>

#include "app/boot/InitializeScene.h"
#include "data/deck/TrialDecks.h"
#include "db/models/user/SettingAchievementModel.h"
#include "scenes/deck/CrewMember.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/UnreadableTable.h"
#include "tests/scenes/deck/CrewTest.h"
#include "tests/scenes/deck/IconTap.h"
#include "ui/animation/After.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/LastPlace.h"

namespace {

struct CrewEditorTest : CrewTest {
    // Where the members stand on the screen, in the order of their slots: kMembers[1] is the place
    // of slot 1 in idAt.
    static constexpr engine::Point kMembers[]{
        {193, 328}, {193, 262}, {193, 198}, {46, 198}, {46, 262}};
    static constexpr engine::Point kSupporters[]{{286, 327}, {286, 261}};

    CrewEditor* open() {
        auto* editor = show(new CrewEditScene);
        phone.run(2);
        return editor;
    }
};

TEST_F(CrewEditorTest, changesACrewByTapsAndTheServerHasTheSame) {
    open();
    look("crews");
    tap(kMembers[1], 2);
    look("crews-pick");
    tapIcon(phone, 6);
    phone.run(2);
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 6u);
    tap(kSupporters[1], 2);
    look("crews-supporters");
    tapIcon(phone, 7);
    phone.run(1);
    look("crews-supporter");
    tap("選択", 2);
    ASSERT_TRUE(decks.getDeck(0).getSupportCharacterData(1));

    tap(225, 381);
    // The crew is 1, 6, 3, 4, 5 by now. Dragging slot 0 onto slot 1 exchanges the two and gives 6,
    // 1, 3, 4, 5, which the server must have in the end.
    drag(kMembers[0], kMembers[1]);
    phone.run(1);
    look("crews-order");
    // Only the finger that holds somebody puts him down.
    phone.touchBegan(1, kMembers[2].x, kMembers[2].y);
    // Slots 2 to 4 must come out of this unchanged, as the list wanted at the end still has 3, 4,
    // 5 there.
    phone.touchBegan(2, kMembers[3].x, kMembers[3].y);
    phone.touchEnded(1, kMembers[4].x, kMembers[4].y);
    phone.touchEnded(2, kMembers[3].x, kMembers[3].y);
    phone.run(1);
    goBack();
    look("crews-changed");
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 6u);
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 1u);

    phone.backKey();
    const std::vector<int64_t> wanted{6, 1, 3, 4, 5};
    EXPECT_TRUE(phone.runUntil([&] { return server.player()->crew(1) == wanted; }, 20));
}

TEST_F(CrewEditorTest, storesACrewAndBringsItBack) {
    open();
    tap(280, 381);
    look("crews-log-menu");
    tap("一味ログに保存");
    tap("はい");
    EXPECT_TRUE(comesToShow("一味ログに保存されました。"));
    goBack();

    // Everybody is taken out, and the fourth one becomes the captain.
    tap(170, 381, 2);
    tap(36, 103);
    tapIcon(phone, 4);
    phone.run(1);
    look("crews-team");
    goBack(2);
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 4u);
    // idAt gives 0 for an empty slot: after everybody was taken out, only the captain has been
    // chosen anew.
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 0u);

    tap(280, 381);
    tap("一味ログの読込/削除", 2);
    look("crews-log");
    tap(278, 254);
    tap("はい");
    tap("ＯＫ", 2);
    look("crews-restored");
    // The log was written before the crew was emptied, so 1 to 5 are back in slots 0 to 4, of
    // which the first and the last are checked.
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 1u);
    EXPECT_EQ(idAt(decks.getDeck(0), 4), 5u);
}

TEST_F(CrewEditorTest, leadsToAMemberAndHisCombinationsAndBack) {
    open();
    // A member held for a second and a half shows his details, while a short tap on his place
    // opens the list to pick from.
    phone.touchBegan(1, kMembers[0].x, kMembers[0].y);
    phone.run(1.5);
    phone.touchEnded(1, kMembers[0].x, kMembers[0].y);
    ASSERT_TRUE(comesToShow("キャラ詳細", 1.5));
    tap(285, 438, 2);
    look("crews-member-combinations");
    EXPECT_TRUE(comesToShow("連携一覧"));
    goBack(2);
    look("crews-member-back");
    goBack(2);
    EXPECT_TRUE(comesToShow("一味編成"));
}

TEST_F(CrewEditorTest, leavesALentCrewAsItIs) {
    constexpr int kTrialQuest = 11011;
    decks.setTrialDecks(createTrialDecks(kTrialQuest, false));
    ASSERT_TRUE(decks.getTrialDeckData());
    open();
    look("crews-lent");
    constexpr engine::Point kAll{170, 381};
    constexpr engine::Point kOrder{225, 381};
    // Neither the members nor the buttons may react: a dialog would make the screen busy, and a
    // pushed scene would raise the count above 1.
    for (const engine::Point& place : {kMembers[0], kMembers[1], kSupporters[0], kAll, kOrder}) {
        tap(place);
        EXPECT_TRUE(isScreenFree()) << place.x << " " << place.y;
        EXPECT_EQ(engine::Director::instance().getSceneCount(), 1u) << place.x << " " << place.y;
    }
    // The manager comes from getInstance() and isn't the fixture's own, so the test takes the lent
    // crew out again itself.
    decks.clearTrialDeck();
}

// Phones end games that lie in the background, and some faults lead to the title.
TEST_F(CrewEditorTest, theNextStartFindsWhatWasNotSavedYet) {
    const ExpectedErrors errors("SettingAchievement_");
    const auto isAtTitle = [] { return InitializeScene::current() != nullptr; };
    // Each end is tried with a fresh change of the crew, and none of them passes through the back
    // key, which would save it in the regular way.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"put aside",
         [this] {
             phone.pause();
             phone.resume();
         }},
        {"a read has failed",
         [&] {
             // Has to live until runUntil is through, because the delayed read takes place in
             // there.
             const UnreadableTable table("SettingAchievement_");
             after(RZNormalScene::current(), 0, [] { SettingAchievementModel::getSetting(); });
             EXPECT_TRUE(phone.runUntil(isAtTitle, 5));
         }},
        {"the session is over",
         [&] {
             server.answer("/users/mydata.json", {.status = 401, .times = 1});
             askServer(RZNormalScene::current(), UserDataManager::renewUserData,
                       [](ASYNC_RESULT) {});
             EXPECT_TRUE(phone.runUntil(isAtTitle, 5));
         }},
    };
    uint64_t member = 7;
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        open();
        tap(kMembers[1], 2);
        // Goes from 7 to 6, then to 7 and to 6 again, so that each round puts somebody new into
        // slot 1. Whoever stood there already would prove nothing.
        member = member == 6 ? 7 : 6;
        tapIcon(phone, member);
        phone.run(2);
        end();
        // Acts out a new start of the app: scenes and caches go, then the characters are loaded
        // and after them the decks, in the same order as in the fixture's constructor. The editor
        // was never left, so the member found afterwards must have been stored on the phone when
        // he was picked.
        engine::Director::instance().reset();
        AccountCache::emptyAll();
        CharacterBox::startLoading();
        ASSERT_TRUE(phone.runUntil([] { return CharacterBox::isLoaded(); }, 20));
        decks.loadDecks();
        EXPECT_EQ(idAt(decks.getDeck(0), 1), member);
        EXPECT_TRUE(decks.isUnsaved(0));
    }
}

// The answer comes when the title has just emptied what was in memory.
TEST_F(CrewEditorTest, aSaveThatIsAnsweredAsAReadFailsEmptiesNoCrew) {
    const ExpectedErrors errors("SettingAchievement_");
    // The answer is held back for half a second, in which the read fails. The test later sleeps
    // twice as long, so that the answer is there by the time the phone runs on.
    constexpr std::chrono::milliseconds kDelay(500);
    open();
    const uint64_t member = idAt(decks.getDeck(0), 1);
    server.answer("/decks/bulk_update", {.delay = kDelay, .times = 1});
    phone.backKey();
    const auto isSent = [this] {
        const auto paths = server.takePaths();
        return std::ranges::count(paths, "POST /decks/bulk_update") > 0;
    };
    ASSERT_TRUE(phone.runUntil(isSent, 20));
    bool hasRead = false;
    after(RZNormalScene::current(), 0, [&hasRead] {
        // Set ahead of the read, so that the wait below ends whatever the read does.
        hasRead = true;
        const UnreadableTable table("SettingAchievement_");
        SettingAchievementModel::getSetting();
    });
    ASSERT_TRUE(phone.runUntil([&hasRead] { return hasRead; }, 5));
    std::this_thread::sleep_for(2 * kDelay);
    ASSERT_TRUE(phone.runUntil([] { return InitializeScene::current() != nullptr; }, 5));
    phone.run(0.5);
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 1), member);
    EXPECT_TRUE(decks.isUnsaved(0)) << "nobody knows whether the server has it";
}

// Whatever keeps the player in the editor: he can go on there afterwards.
TEST_F(CrewEditorTest, staysWhileACrewCantBeSaved) {
    open();
    // No member is changed here, as the constructor's setDeck has left the crew unsaved, and that
    // is enough for leaving to send it. Only the first request is refused, so the later press of
    // the back key gets through.
    server.answer("/decks/bulk_update", {.status = 400, .times = 1});
    goBack(3);
    look("crews-unsaved");
    tap("ＯＫ", 2);
    EXPECT_TRUE(comesToShow("一味編成"));
    EXPECT_TRUE(decks.hasUnsavedDecks());
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return !isShown("一味編成"); }, 20));
    EXPECT_EQ(server.player()->crew(1), (std::vector<int64_t>{1, 2, 3, 4, 5}));
}

// Else he could go nowhere any more.
TEST_F(CrewEditorTest, letsGoWhoseCrewIsNeverTaken) {
    open();
    server.answer("/decks/bulk_update", {.status = 400});
    // The first refusal keeps the player in the editor and the second lets him out, with the crew
    // still unsaved on the phone.
    for (const bool isFirst : {true, false}) {
        phone.backKey();
        ASSERT_TRUE(press("ＯＫ", 2));
        EXPECT_EQ(isShown("一味編成"), isFirst);
    }
    EXPECT_TRUE(decks.hasUnsavedDecks());
}

// Nobody evolves before a crew that has become too dear is mended; no screen lies below then.
TEST_F(CrewEditorTest, leadsBackToWhereThePlayerWasBeforeHeWantedToEvolve) {
    bool isBack = false;
    // With no scene below it, the editor learns from this function where to go, and the flag shows
    // that it has asked.
    LastPlace::set([&isBack] {
        isBack = true;
        return new Screen;
    });
    // Changes the limit at the server's player and hands all his figures to the phone, so that
    // both sides agree on it.
    const auto setCost = [this](int cost) {
        server.player()->figures["max_deck_cost"] = cost;
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
    };
    const int cost = server.player()->figures["max_deck_cost"];
    // Any crew with members costs more than 1, so the way to the evolution has to end in the
    // editor.
    setCost(1);
    show(new EvolutionSelectScene);
    ASSERT_TRUE(press("ＯＫ"));
    ASSERT_TRUE(phone.runUntil([] { return RZScene<CrewEditor>::current(); }, 10));
    phone.run(1.5);
    // The crew becomes affordable again by the old limit instead of a change of members, so the
    // back key is free to leave.
    setCost(cost);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([&isBack] { return isBack; }, 20));
    phone.run(1);
    EXPECT_EQ(engine::Director::instance().getSceneCount(), 1u);
    // The function set above refers to isBack, which ends with this test, so it must not stay
    // behind.
    LastPlace::set({});
}

// The sixth member stands apart and is drawn smaller.
TEST_F(CrewEditorTest, changesTheOrderOfACrewForTwo) {
    DeckManager& forTwo = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    forTwo.loadDecks();
    Deck crew = forTwo.getDeck(0);
    const int last = crew.getSlotCount() - 1;
    // Fills the captain's slot and the two slots of the drag; those in between stay as they were
    // loaded.
    for (const int slot : {0, last - 1, last}) {
        crew.setCharacterData(slot, CharacterBox::all()[slot]->createFullCharacterData());
    }
    forTwo.setDeck(0, crew);
    // Noted before the drag: whoever stands last now must be found one slot earlier afterwards.
    const uint64_t before = idAt(crew, last);
    show(new CrewEditor({.kind = &QuestCrews::kind(DECK_TYPE_MULTI_QUEST_EVENT), .page = 0}));
    phone.run(2);
    tap(225, 381);
    look("crews-for-two-order");
    // Asks CrewMember for the middle of a slot's area, since kMembers has no place for a sixth
    // member.
    const auto placeOf = [&crew](int slot) {
        return CrewMember::create(crew, slot)->getArea().center();
    };
    drag(placeOf(last - 1), placeOf(last));
    phone.run(1);
    goBack();
    look("crews-for-two-changed");
    EXPECT_EQ(idAt(forTwo.getDeck(0), last - 1), before);
}

}  // namespace
