/*
 * Opens the screen that confirms a crew for a quest and checks who may depart, what the others are
 * told and where the buttons lead. The quest, its area and the kind of crews come in as a choice,
 * while the crew itself is taken from the DeckManager of that kind, so the tests prepare the decks
 * before they show the scene. A crew with unsaved changes has to reach the server before its
 * battle begins. What the screen offers is read from its texts, or from counted pictures where a
 * button or frame has no text.
 */
#include "scenes/deck/CrewSelectionScene.h"

#include <gmock/gmock.h>

#include "battle/run/BattleRun.h"
#include "data/boardgame/BoardReplies.h"
#include "db/master/MstQuest.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/quest/QuestScene.h"
#include "tests/kit/ShownPictures.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/deck/CrewTest.h"
#include "tests/scenes/deck/IconTap.h"
#include "text/deck_select.h"

namespace {

struct CrewSelectionTest : CrewTest {
    // Serves the quests of area 1; tests for other areas or kinds of crews build their choice
    // themselves.
    void open(int questId) {
        show(new CrewSelectionScene({.questId = questId, .areaId = 1}));
        phone.run(1.5);
    }
    void departs() { tap(160, 68); }
};

// Of the first crew, five with the costs 5, 6, 7, 8 and 4.
TEST_F(CrewSelectionTest, tellsWhyACrewCantGo) {
    // A reason names the rule that the first crew breaks, and the button for editing must show
    // exactly where there is one. Quest 115, for example, takes costs up to 7, and the crew has a
    // member who costs 8.
    constexpr struct {
        int questId;
        const char* reason;  // null for none
    } kQuests[] = {
        {101, nullptr},
        {111, nullptr},
        {112, "力と技の属性しか入れない"},
        {113, "格闘と斬撃のタイプしか入れない"},
        {114, nullptr},
        {115, "コスト7以下の仲間しか乗れない"},
        {116, nullptr},
        {117, "技属性が二人と、星四つ以上が一人いる"},
        {118, "サポーターのマツリがいる"},
        {120, "アカネは出られない"},
        {121, nullptr},
    };
    for (const auto& quest : kQuests) {
        SCOPED_TRACE(quest.questId);
        open(quest.questId);
        look("crews-quest-" + std::to_string(quest.questId));
        EXPECT_EQ(isShown("編成する"), quest.reason != nullptr);
        if (quest.reason) {
            EXPECT_TRUE(comesToShow(quest.reason));
        }
    }
}

TEST_F(CrewSelectionTest, goesIntoBattleOnceTheCrewIsMended) {
    server.player()->quests["105"] = {{"quest_id", 105}, {"clear_counter", 1}};
    open(120);
    departs();
    // Quest 120 refuses somebody in the first crew, as the table above has it, so the question may
    // not come before he is replaced.
    EXPECT_FALSE(isShown("出発しますか？"));
    tap("編成する", 2);
    look("crews-quest-edit");
    // The captain's place, so the character picked next lands in slot 0, where the server is asked
    // for him later.
    tap(193, 328, 2);
    look("crews-quest-pick");
    tapIcon(phone, 6);
    phone.run(2);
    goBack(3);
    look("crews-quest-mended");
    departs();
    look("crews-quest-question");
    ASSERT_TRUE(isShown("出発しますか？"));
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(phone.runUntil([] { return RZScene<Quest::QuestScene>::current(); }, 20));
    // The server has the new captain by the time the battle's scene is up, so the crew was saved
    // first.
    EXPECT_EQ(server.player()->crew(1).at(0), 6);
    phone.run(8);
    look("crews-quest-battle");
}

TEST_F(CrewSelectionTest, goesOnlyWithACrewThatTheServerHas) {
    bool isSaved = false;
    // The constructor leaves its crew unsaved. Saving everything first makes sure that the
    // requests counted below come from the one deck that is set again.
    decks.saveDecks(agent, [&](RZHttpAgent&, ASYNC_RESULT) { isSaved = true; });
    ASSERT_TRUE(phone.runUntil([&] { return isSaved; }, 20));
    // Setting a deck marks it as unsaved even if the crew is the same.
    decks.setDeck(0, decks.getDeck(0));
    server.answer("/decks/bulk_update", {.status = 400});
    open(101);
    for (int i = 0; i < 2; ++i) {
        // Throws away the requests so far, so that the list taken after the departure belongs to
        // this round alone.
        server.takePaths();
        departs();
        goBack(3);
        // Exactly one request: the save was tried anew in the second round, too, and nothing was
        // asked for a battle.
        EXPECT_THAT(server.takePaths(), testing::ElementsAre("POST /decks/bulk_update"));
        EXPECT_TRUE(RZScene<CrewSelectionScene>::current());
    }
    // The refusal still stands, but the crew chosen now has no unsaved changes, so it departs
    // without a save.
    decks.saveActiveDeckNo(1);
    open(101);
    departs();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Quest::QuestScene>::current(); }, 20));
}

// As whoever lacks stamina looks into the shop, and finds his question again.
TEST_F(CrewSelectionTest, aStartGoesOnAfterALookAtAnotherScreen) {
    constexpr QuestKey kWithRates{1, 121};
    // A day's first clear has no rates.
    UserQuestModel today;
    today.areaId = kWithRates.areaId;
    today.questId = kWithRates.questId;
    today.clearCount = today.clearCountPerDay = 1;
    // Dated now, so that the clear counts for the current day.
    today.lastClearStartedTimestamp = Clock::wallSeconds();
    today.update();
    open(kWithRates.questId);
    tap("スタミナ2倍");
    // An empty screen plays the shop. Pushing and popping it makes the selection leave and come
    // back while its question is open.
    RZNormalScene::current()->pushScene(new Screen);
    phone.run(1);
    RZNormalScene::current()->popScene();
    phone.run(1);
    look("crews-quest-again");
    ASSERT_TRUE(tapText(phone, "はい"));
    EXPECT_TRUE(comesToShow("旅の感想を聞かせてほしい"));
}

TEST_F(CrewSelectionTest, offersNoChangeOfALentCrew) {
    decks.setTrialDecks({TrialDeck()});
    open(101);
    look("crews-quest-lent-fault");
    // With a lent crew the player gets a way back where he would otherwise be sent to the editor.
    EXPECT_TRUE(comesToShow("戻る"));
    EXPECT_FALSE(isShown("編成する"));
    decks.clearTrialDeck();
}

// Whoever has fought on the board can't do so again. The player goes over to the crews that he has
// for it, and they stay when he comes back.
TEST_F(CrewSelectionTest, goesOverToTheBoardsOwnCrews) {
    const auto captain = CharacterBox::find(idAt(decks.getDeck(0), Deck::CAPTAIN));
    const auto other = CharacterBox::find(6);
    ASSERT_TRUE(captain && other);
    // The board's reply names characters and not the player's own ids, hence the way through
    // CharacterBox.
    const JsonTree fought(formatText(R"({"used_character_ids_at_boss":[%d]})",
                                     static_cast<int>(captain->characterId)));
    BoardReplies::takeFighters(fought, BoardReplies::Fighters::Battle);
    DeckManager& ofBoard = DeckManager::getInstance(DECK_TYPE_MAP_GAME);
    ofBoard.loadDecks();
    Deck crew(DECK_FORMAT_NORMAL);
    crew.setCharacterData(Deck::CAPTAIN, other->createFullCharacterData());
    // All decks for the board get the same crew, whose only member hasn't fought, so it doesn't
    // matter which of them is active.
    for (size_t number = 0; number < ofBoard.getDeckCount(); ++number) {
        ofBoard.setDeck(number, crew);
    }
    // Marks the explanation of these crews as seen, so that it can't come between the taps below.
    ShownFlags::updateShowedMapGameDeckTutorial();
    // The kind of crews is left open, so the screen begins with the usual ones, whose captain has
    // fought already.
    const Quest::QuestChoice choice{
        .questId = 8001, .areaId = MstAreaModel::MAPGAME_QUEST_AREA_ID, .mapGameBossPosition = 0};
    show(new CrewSelectionScene(choice));
    phone.run(1.5);
    look("crews-board-fought");
    // It belongs to no area, of which there is nothing to frame.
    EXPECT_FALSE(isShown(formatText(rzresource::deck_select::MESSAGE.get(), "")));
    tap("編成する", 2);
    look("crews-board-usual");
    EXPECT_GT(countPictures("common_exclamation_ng.png"), 0);
    tap(285, 408, 3);
    look("crews-board-own");
    EXPECT_TRUE(comesToShow("ﾄﾚｼﾞｬｰﾏｯﾌﾟ編成"));
    goBack(3);
    look("crews-board-chosen");
    EXPECT_TRUE(comesToShow("冒険確認"));
    EXPECT_FALSE(isShown("編成する"));

    // They are his choice for the next fight, too.
    const auto* const next = show(new CrewSelectionScene(choice));
    phone.run(1.5);
    // The choice passed in is the same as before and names no kind, so the player's change must
    // have been remembered outside the first scene.
    EXPECT_EQ(next->getChoice().deckType, DECK_TYPE_MAP_GAME);
}

// Whoever comes along into a quest for two adds his skills like any other helper.
TEST_F(CrewSelectionTest, aHelpersSkillsCountInQuestsForTwo) {
    addRows<masterdb3::MstQuest>("areaId, questId, coop, battle", "(1, 900, 1, 1)");
    // An empty crew has no skills of its own, so the button for skills can only be due to the
    // helper.
    decks.setDeck(0, Deck(DECK_FORMAT_NORMAL));
    auto leader = CharacterBox::find(6)->createFullCharacterData();
    leader->potentialSkills[0] = {.id = 1, .level = 1};
    FriendData helper;
    helper.leader = std::move(leader);
    for (const bool isAlong : {false, true}) {
        show(new CrewSelectionScene({.questId = 900, .areaId = 1},
                                    isAlong ? std::optional(helper) : std::nullopt));
        phone.run(1.5);
        look("crews-for-two-" + std::to_string(isAlong));
        EXPECT_EQ(countPictures("friend_select_member_skill_popup_button.png") > 0, isAlong);
    }
}

// A stronger crew gets more from a raid's usual boss, also when somebody has called for help.
TEST_F(CrewSelectionTest, promisesMoreOnlyWhereARaidGivesMore) {
    using Type = Quest::RaidQuest::Type;
    // Crews for raids have a manager of their own, and the constructor loads only the default one.
    DeckManager::getInstance(DECK_TYPE_VINCLA).loadDecks();
    for (const auto& [type, givesMore] : {std::pair(Type::Normal, false),
                                          {Type::Boss, true},
                                          {Type::SuperBoss, false},
                                          {Type::Rescue, true}}) {
        show(new CrewSelectionScene({.questId = 91102,
                                     .areaId = MstAreaModel::VINCLA_BATTLE_AREA_ID,
                                     .deckType = DECK_TYPE_VINCLA,
                                     .raid = {.isVinclaBattle = true, .questType = type}}));
        phone.run(1.5);
        EXPECT_EQ(countPictures("deck_edit_boostskill_frame2.png") > 0, givesMore)
            << static_cast<int>(type);
    }
}

TEST_F(CrewSelectionTest, goesAgainWithTheCrewThatClearedTheQuest) {
    constexpr QuestKey kQuest{5000, 201};
    // Writes a member as the record of a cleared quest has him, with positions counted from 1.
    // Members 6 and 2 at positions 1 and 2 go into slots 0 and 1 and the other slots stay empty,
    // hence 6, 2, 0, 0, 0 below.
    const auto member = [](int position, int id) {
        return formatText(R"({"position":%d,"user_character_id":%d,"character_id":%d})", position,
                          id, static_cast<int>(CharacterBox::find(id)->characterId));
    };
    UserQuestModel::setClearedDeck(
        kQuest, R"({"deck_characters":[)" + member(1, 6) + "," + member(2, 2) + "]}");
    show(new CrewSelectionScene({.questId = kQuest.questId, .areaId = kQuest.areaId}));
    phone.run(2);
    look("crews-history-button");
    tap(282, 407, 2);
    look("crews-history");
    ASSERT_TRUE(tapText(phone, "はい"));
    EXPECT_TRUE(comesToShow("ＯＫ"));
    const std::vector<int64_t> wanted{6, 2, 0, 0, 0};
    // Compared as soon as the OK shows, so taking the crew over must include saving it on the
    // server.
    EXPECT_EQ(server.player()->crew(1), wanted);
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 6u);
}

TEST_F(CrewSelectionTest, explainsTheCrew) {
    // Opens an explanation by a tap and closes it again, so that the next one starts from the same
    // screen.
    const auto tell = [this](const char* name, float x, float y) {
        tap(x, y, 1.5);
        look(name);
        goBack();
    };
    open(101);
    tell("crews-member-skills", 56, 293);
    tell("crews-team-skills", 290, 330);
    phone.touchBegan(1, 35, 240);
    phone.run(1);
    // The finger still rests on the ship here; the picture is taken before it is lifted.
    look("crews-ship-skill");
    phone.touchEnded(1, 35, 240);
    phone.run(1);
    EXPECT_TRUE(comesToShow("冒険確認"));
}

}  // namespace
