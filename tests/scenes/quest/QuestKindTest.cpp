/*
 * Checks what the kind of a quest, which kindOf() finds by the area, decides about it: where the
 * player goes afterwards, whether he may play again, and what happens on start, loss, reward and
 * restoring. Stub scenes are bound to the entries of the maps, so the tests can read the goal that
 * a real map would get. One fixture puts its own functions into a shared kind and collects their
 * calls in a list, and it must put the old kind back. Others work on records that outlive a test,
 * such as the voyage or the last result.
 */
#include "scenes/quest/QuestKind.h"

#include "battle/actors/Battle.h"
#include "battle/run/BattleRun.h"
#include "data/boardgame/BoardRecord.h"
#include "data/world/WorldMapCondition.h"
#include "scenes/quest/BoardQuest.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/quest/StartRequests.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/QuestRetry.h"
#include "scenes/questresult/QuestRewards.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/UnreadableTable.h"
#include "tests/scenes/questresult/FinishText.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/MapGoal.h"
#include "ui/scene/RZScene.h"
#include "ui/scene/ScreenEntries.h"

namespace Quest {
namespace {

// Stands for the quest map and shows where it would open.
struct MapStub : RZScene<MapStub> {
    explicit MapStub(const MapGoal& goal) : goal(goal) {}
    const MapGoal goal;
};

TEST(QuestKindTest, LeadsBackToWhereTheQuestWasChosen) {
    // Binds the entry before createNext() is called, so that the scene it returns is a stub whose
    // goal can be read.
    ScreenEntries::areaMap.leadTo<MapStub>();
    constexpr int kIsland = MstAreaModel::SPECIAL_AREA_ID;
    constexpr int kHall = MstAreaModel::COLOSSEUM_CHAOS_ID;
    constexpr int kExtra = MstAreaModel::EXTRA_QUEST_ID;
    // Quest 7 is the one just fought and quest 2 the one before it. An ordinary quest leads back
    // to its own area with 7. An ambush leads back with 2: when won to the island, when lost to
    // the earlier area 3, or to the island if the earlier area was a hall. A hall left with an
    // ambush ahead leads to the island too.
    const struct {
        const char* name;
        int area, previousArea, ambush;
        BattleEnd way;
        int mapArea, mapQuest;
        MapGoal::TRANSITION_TYPE type;
    } cases[] = {
        {"won", 3, -1, -1, BattleEnd::Won, 3, 7, MapGoal::TRANSITION_CLEARED},
        {"won, and ambushed", 3, -1, 90, BattleEnd::Won, 3, 7, MapGoal::TRANSITION_CLEARED},
        {"fallen", 3, -1, -1, BattleEnd::Fallen, 3, 7, MapGoal::TRANSITION_LOST},
        {"given up", 3, -1, -1, BattleEnd::GivenUp, 3, 7, MapGoal::TRANSITION_CANCELED},
        {"refused", 3, -1, -1, BattleEnd::Outdated, 3, 7, MapGoal::TRANSITION_CANCELED},
        {"won in a hall", kHall, -1, -1, BattleEnd::Won, kHall, 7, MapGoal::TRANSITION_CLEARED},
        {"fallen in a hall", kHall, -1, -1, BattleEnd::Fallen, kHall, 7, MapGoal::TRANSITION_LOST},
        {"given up in a hall", kHall, -1, -1, BattleEnd::GivenUp, kHall, 7,
         MapGoal::TRANSITION_CANCELED},
        {"ambushed in a hall", kHall, -1, 90, BattleEnd::Won, kIsland, 7,
         MapGoal::TRANSITION_CLEARED},
        {"ambush won", kExtra, 3, -1, BattleEnd::Won, kIsland, 2, MapGoal::TRANSITION_CLEARED},
        {"ambush lost", kExtra, 3, -1, BattleEnd::Fallen, 3, 2, MapGoal::TRANSITION_LOST},
        {"ambush after a hall lost", kExtra, kHall, -1, BattleEnd::Fallen, kIsland, 2,
         MapGoal::TRANSITION_LOST},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        const QuestChoice quest{.questId = 7,
                                .areaId = row.area,
                                .colosseumData = {.isEventOpenColosseum = row.area == kHall},
                                .prevQuestData = {.questId = 2, .areaId = row.previousArea}};
        const std::unique_ptr<RZSceneBase> next(kindOf(row.area).createNext(
            {.quest = quest, .way = row.way, .extraQuestId = row.ambush}));
        const auto* map = dynamic_cast<MapStub*>(next.get());
        ASSERT_TRUE(map);
        EXPECT_EQ(map->goal.areaId, row.mapArea);
        EXPECT_EQ(map->goal.questId, row.mapQuest);
        EXPECT_EQ(map->goal.type, row.type);
        // This follows the area that was fought in, while the folder below follows the area that
        // the map opens. They differ for the row "ambushed in a hall", where the first is true and
        // the second false.
        EXPECT_EQ(map->goal.isColosseumOpened, row.area == kHall);
        EXPECT_EQ(map->goal.isQuestFolderOpen, row.mapArea == kHall) << "its champion";
    }
}

class Sea : public RZScene<Sea> {};
struct AmbushTest : NewPlayer {};

// The news of the area that was cleared before are told there.
TEST_F(AmbushTest, LeadsToTheSeaOfTheQuestBefore) {
    ScreenEntries::worldMap.leadTo<Sea>();
    // Keeps the result of quest 2 in area 3, with the news of the cleared area, and lays it aside
    // as happens when an ambush comes in between.
    KeptQuestResult{finishText(R"("area_initial_clear":true,)"), finishedQuest(3, 2)}.save();
    KeptQuestResult::layAside();
    // Starts from the other mode, so that STORY at the end can only have been set on the way to
    // the next scene.
    WorldMapCondition::setMode(WorldMap::VOYAGE);
    const QuestChoice ambush{.areaId = MstAreaModel::EXTRA_QUEST_ID,
                             .prevQuestData = {.questId = 2, .areaId = 3}};
    const std::unique_ptr<RZSceneBase> next(
        kindOf(ambush.areaId).createNext({.quest = ambush, .way = BattleEnd::Won}));
    EXPECT_TRUE(dynamic_cast<Sea*>(next.get()));
    EXPECT_EQ(WorldMapCondition::getMode(), WorldMap::STORY);
}

TEST(QuestKindTest, OnlyQuestsOfMapsAndVoyagesCanBePlayedOnceMore) {
    const std::pair<int, bool> cases[] = {
        {1, true},     {1000, false}, {2000, true},  {5000, true},   {6000, true},
        {7000, false}, {8000, false}, {9000, false}, {11000, false}, {12000, false},
    };
    for (const auto& [area, isRetryable] : cases) {
        EXPECT_EQ(kindOf(area).isRetryable, isRetryable) << area;
    }
}

// Only a refusal says that the server has no such voyage.
struct BoardLossTest : NewPlayer {};

TEST_F(BoardLossTest, AFaultOfTheServerEndsNoVoyage) {
    const std::pair<int, bool> cases[] = {{500, true}, {503, true}, {404, false}, {200, false}};
    for (const auto& [status, isKept] : cases) {
        // Gives the record a voyage again, as the round before may have ended it.
        BoardRecord::getInstance().play().userMapGameId = 7;
        server.answer("/map_games/give_up", {.status = status, .body = "{}"});
        runToEnd([this](const AsyncCallback& done) { Board::tellLoss({}, agent, done); });
        EXPECT_EQ(BoardRecord::getInstance().exists(), isKept) << status;
    }
    // The record is shared by the whole process, so no voyage may be left for later tests.
    BoardRecord::getInstance().end();
}

// Its battle would never begin, after it was paid for.
struct VoyageStartTest : NewPlayer {};

TEST_F(VoyageStartTest, CostsNothingWhenTheLevelBeforeCannotBeRead) {
    QuestData quest;
    quest.areaId = MstAreaModel::VOYAGE_AREA_ID;
    // The table stays unreadable as long as this object lives. The exception must come before a
    // request goes out, which the empty list of paths proves.
    const UnreadableTable table("UserQuest_");
    EXPECT_THROW(executeQuest(agent, quest, [](RZHttpAgent&, ASYNC_RESULT) {}), litesql::Except);
    EXPECT_TRUE(server.takePaths().empty());
}

class QuestRetryTest : public NewPlayer {};

TEST_F(QuestRetryTest, TheSameFightOnceMoreIsOfTheSameColosseum) {
    FinishedQuest quest = finishedQuest(MstAreaModel::COLOSSEUM_EXHIBITION_ID, 7);
    quest.deckNumber = 3;
    quest.helper.userId = 77;
    // The third value comes back as the boss character's id 1234 and the last one as the open
    // event.
    quest.colosseum = {true, 5, 1234, true};
    QuestResultParameter::getInstance().setParameter(quest);
    const std::unique_ptr<RZSceneBase> next(QuestRetry::createScene());
    // The cast to a reference throws if the retry creates another scene, so a wrong type ends the
    // test here.
    const QuestData& again = dynamic_cast<QuestScene&>(*next).run().battle->quest;
    EXPECT_EQ(again.questId, 7);
    EXPECT_EQ(again.deckPosition, 3);
    EXPECT_EQ(again.helper.userId, 77);
    EXPECT_TRUE(again.retry);
    EXPECT_TRUE(again.colosseumData.isColosseum);
    EXPECT_EQ(again.colosseumData.colosseumBossCharacterId, 1234);
    EXPECT_TRUE(again.colosseumData.isEventOpenColosseum);
}

// An event's kind, which does something of its own at each moment. "done" tells what.
class OwnKindTest : public NewPlayer {
protected:
    static constexpr int kArea = MstAreaModel::MULTI_QUEST_EVENT_AREA_ID;
    // The functions below capture nothing, so they can reach this list only because it is static.
    // It outlives a test and is emptied by the constructor.
    static inline std::vector<std::string> done;

    OwnKindTest() {
        done.clear();
        kind.begun = [](const QuestChoice& quest) {
            done.push_back("begun " + std::to_string(quest.questId));
        };
        kind.restore = [] { done.emplace_back("restored"); };
        // Must call its continuation, or the report of the loss would not end. The failure passed
        // on here is what the test gets back.
        kind.tellLoss = [](const LostBattle& battle, RZHttpAgent& agent, AsyncCallback then) {
            done.push_back("lost " + std::to_string(battle.damage));
            then(agent, ASYNC_RESULT_FAILURE);
        };
        kind.createRetry = [](const QuestEnd& end) -> RZSceneBase* {
            return new MapStub({.areaId = end.quest.areaId, .questId = end.quest.questId});
        };
        kind.addRewards = [](RewardPopupHelper&, const ::QuestResult::FinishReply& reply) {
            done.push_back("won " + std::to_string(reply.eventGifts.size()));
        };
        kind.quietStatus = 513;
    }
    ~OwnKindTest() override {
        // kindOf() gives access to one object that other tests use too. It is destroyed and built
        // again in its place from the copy, so the functions of this fixture don't stay behind.
        std::destroy_at(&kind);
        std::construct_at(&kind, before);
    }

    QuestKind& kind = const_cast<QuestKind&>(kindOf(kArea));
    // Members are initialized before the constructor's body runs, so this copy still holds the
    // kind as it was before the functions were replaced.
    const QuestKind before = kind;
};

TEST_F(OwnKindTest, HearsOfEachQuestThatTheServerHasBegun) {
    QuestData quest;
    quest.areaId = kArea;
    const struct {
        GameServer::Answer answer;
        bool hasBegun;
    } cases[] = {{{.body = "{}"}, true}, {{.body = "<html>"}, true}, {{.status = 400}, false}};
    for (const auto& [answer, hasBegun] : cases) {
        done.clear();
        quest.questId = answer.status;
        server.answer("/quests/execute.json", answer);
        runToEnd([&](const AsyncCallback& then) { executeQuest(agent, quest, then); });
        // The bool counts as 1 or 0 here: one call after a beginning, none after a refusal. An
        // unreadable reply with a good status is a beginning as well.
        EXPECT_EQ(done.size(), hasBegun) << answer.status;
    }
}

TEST_F(OwnKindTest, TellsThePlayerItselfOfOneRefusal) {
    for (const int status : {513, 500}) {
        server.answer("/quests/start.json", {.status = status, .body = "{}"});
        const int end = run([&](const AsyncCallback& then) {
            startQuest(
                agent, {.areaId = kArea}, [](const JsonTree&) {},
                [then](RZHttpAgent& same, std::optional<BattleEnd> refusal) {
                    // Translates the refusal into a result that run() can give back: NotBegun,
                    // which the quiet status 513 leads to, becomes a failure. With status 500 a
                    // popup comes first and the continuation isn't reached.
                    then(same, refusal == BattleEnd::NotBegun ? ASYNC_RESULT_FAILURE
                                                              : ASYNC_RESULT_SUCCESS);
                });
        });
        EXPECT_EQ(end, status == 513 ? ASYNC_RESULT_FAILURE : -1) << "-1 is a popup";
    }
}

TEST_F(OwnKindTest, TellsOfALossAndLeadsToWhereItBeginsAnew) {
    EXPECT_EQ(runToEnd([&](const AsyncCallback& then) {
                  reportLoss({.quest = {.areaId = kArea}, .damage = 70}, agent, then);
              }),
              ASYNC_RESULT_FAILURE);
    QuestResultParameter::getInstance().setParameter(finishedQuest(kArea, 7));
    const std::unique_ptr<RZSceneBase> next(QuestRetry::createScene());
    const auto* const map = dynamic_cast<MapStub*>(next.get());
    ASSERT_TRUE(map);
    EXPECT_EQ(map->goal.questId, 7);
    RewardPopupHelper popups;
    addQuestRewards(popups, {});
    // The order is that of the calls: the damage of 70 from the reported loss, then the rewards of
    // a reply without gifts. Creating the retry adds no entry.
    EXPECT_EQ(done, (std::vector<std::string>{"lost 70", "won 0"}));
}

TEST_F(OwnKindTest, BringsBackItsOwnBeforeWhatWasKeptGoesOn) {
    KeptQuestResult{finishText(""), finishedQuest(kArea, 7)}.save();
    EXPECT_TRUE(QuestResultParameter::getInstance().restoreBackup());
    EXPECT_EQ(done, std::vector<std::string>{"restored"});
}

}  // namespace
}  // namespace Quest
