/*
 * Checks how cleared levels of voyage quests become points, open the next quest and show up in a
 * quest's result. The levels are written as user quest rows and read back through VoyageArea, so
 * each load sees what clear stored before it.
 */
#include <gtest/gtest.h>

#include "data/voyage/VoyageArea.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/Clock.h"
#include "scenes/quest/VoyageQuest.h"
#include "scenes/questresult/FinishReply.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/scenes/questresult/FinishText.h"

namespace {

struct VoyageResultTest : NewPlayer {
    VoyageResultTest() { addSampleRows(); }

    static VoyageQuest load(int questId) {
        const auto area = VoyageArea::load(2001, Clock::wallSeconds());
        // An area or quest that isn't found gives a default VoyageQuest in place of a crash, and
        // the expectations then tell of it.
        return area && area->find(questId) ? *area->find(questId) : VoyageQuest();
    }
    static void clear(int questId, int level) {
        UserQuestModel::save({2001, questId}, Json("{'counter':1,'clear_counter':1,"
                                                   "'cleared_voyage_quest_mission_level':" +
                                                   std::to_string(level) + "}"));
    }

    const MasterDatabases masters;
};

TEST_F(VoyageResultTest, LevelsCountUpToTheOneThatWasCleared) {
    EXPECT_TRUE(load(171).isOpen);
    EXPECT_FALSE(load(172).isOpen) << "until the one before has a level";
    clear(171, 2);
    const VoyageQuest quest = load(171);
    EXPECT_EQ(quest.getPoints(), 2);
    EXPECT_EQ(quest.getNextLevel(), 2u);
    // Level 2 is worth two points in all. Up to level 1 nothing has been counted yet, and up to
    // level 2 there is the one point of the level before.
    EXPECT_EQ(quest.getPointsUpTo(1), 0);
    EXPECT_EQ(quest.getPointsUpTo(2), 1);
    EXPECT_FALSE(quest.isComplete());
    EXPECT_TRUE(load(172).isOpen);
    clear(171, 3);
    EXPECT_TRUE(load(171).isComplete());
    // The next level stays at 2 once level 3 is cleared; it doesn't run past the end.
    EXPECT_EQ(load(171).getNextLevel(), 2u);
}

// The level before is the one at the start of this very quest.
TEST_F(VoyageResultTest, KnowsWhichLevelsAreNew) {
    clear(171, 1);
    // Has to come after the level was stored, because the level found here is the one that the
    // result later gives as levelBefore.
    Quest::Voyage::begins({.questId = 171, .areaId = 2001});
    // Quest 171 began with level 1. Quest 172 isn't the one that was begun, so its result must
    // start from 0 and not borrow the 1.
    for (const auto& [questId, before] : {std::pair(171, 1), std::pair(172, 0)}) {
        const Json reply(
            "{'cleared_voyage_quest_mission_level':2,"
            "'voyage_quest_mission_reward_ids':[2,3],'voyage_point_reward_ids':[1]}");
        QuestResult::FinishReply result;
        Quest::Voyage::takeResult(reply, finishedQuest(2001, questId), result, true);
        EXPECT_EQ(result.voyage.levelBefore, before);
        EXPECT_EQ(result.voyage.level, 2);
        // 2,000 coins, and jewels for a level and for points.
        ASSERT_EQ(result.eventGifts.size(), 3u);
        EXPECT_EQ(result.eventGifts.front().kind, QuestResult::REWARD_MONEY);
    }
}

}  // namespace
