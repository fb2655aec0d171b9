/*
 * Checks what keeps a quest or an area shut. The first test gives a single quest and its record
 * new values in each round and asks QuestGates for the state. The second builds two areas, the
 * later one requiring the quest of the first, follows how a clear opens it and then reads the
 * clear counts of two events.
 */
#include "data/quest/QuestGates.h"

#include "data/quest/QuestDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "framework/core/KorvelCommon.h"
#include "tests/kit/MasterTest.h"

namespace {

using masterdb3::MstQuest;
using masterdb3::MstQuestOpen;

class QuestGatesTest : public MasterTest {};

TEST_F(QuestGatesTest, tellWhatIsInTheWay) {
    // The version limit of a quest is a lowest version: 1.5 lets in a quest for 1.5 and shuts out
    // one for 1.6.
    KorvelCommon::m_application_version = "1.5";
    const std::string today = std::to_string(kNow - 60);
    const std::string yesterday = std::to_string(kNow - 86400);
    // With clearLimit 3 a clearCount of 1 leaves room, but the clearLimitCount of 3 beside it
    // shuts the quest. A repeatable quest goes by clearCountPerDay, so 9 clears in all don't
    // matter, and its 1 counts only if the last clear started today.
    const struct {
        std::string name;
        std::string quest;   // clearLimit, repeatable, clientVersionLimit
        std::string record;  // clearCount, clearLimitCount, clearCountPerDay, lastClearStartedAt
        CHALLENGE_STATE state;
    } cases[] = {
        {"new", "0, 0, ''", "", CHALLENGE_STATE_OPEN},
        {"for this version", "0, 0, '1.5'", "", CHALLENGE_STATE_OPEN},
        {"for a later version", "0, 0, '1.6'", "", CHALLENGE_STATE_CLOSED},
        {"once more", "3, 0, ''", "2, 0, 0, 0", CHALLENGE_STATE_OPEN},
        {"cleared too often", "3, 0, ''", "3, 0, 0, 0", CHALLENGE_STATE_CLEAR_LIMIT},
        {"cleared before a reset", "3, 0, ''", "1, 3, 0, 0", CHALLENGE_STATE_CLEAR_LIMIT},
        {"done for today", "1, 1, ''", "9, 0, 1, " + today, CHALLENGE_STATE_CLEAR_LIMIT},
        {"a new day", "1, 1, ''", "9, 0, 1, " + yesterday, CHALLENGE_STATE_OPEN},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        // Both tables are emptied, as the same quest 10 is added anew in each round.
        MstQuest::Database::current->execute("DELETE FROM MstQuest_");
        litesql::deleteFrom<UserQuestModel>();
        addRows<MstQuest>("areaId, questId, clearLimit, repeatable, clientVersionLimit",
                          "(1, 10, " + row.quest + ")");
        if (!row.record.empty()) {
            addRows<UserQuestModel>(
                "areaId, questId, clearCount, clearLimitCount, clearCountPerDay, "
                "lastClearStartedTimestamp",
                "(1, 10, " + row.record + ")");
        }
        const auto quests = findRows<MstQuest>().all();
        EXPECT_EQ(QuestGates(quests).stateOf(quests.front()), row.state);
    }
}

TEST_F(QuestGatesTest, openAreasOneAfterTheOther) {
    addRows<MstQuest>("areaId, questId, clientVersionLimit", "(1, 10, ''), (2, 20, '')");
    addRows<MstQuestOpen>("areaId, questId, requiredAreaId, requiredQuestId", "(2, 20, 1, 10)");
    addRows<MstAreaMapScenarioModel>("areaId, timing, scenarioId", "(2, 10, 5)");
    EXPECT_TRUE(QuestDataManager::isAreaHaveBeenTo(1));
    EXPECT_FALSE(QuestDataManager::isOpenArea(2));
    // Area 3 has no quests and counts as closed.
    EXPECT_FALSE(QuestDataManager::isOpenArea(3));
    addRows<UserQuestModel>("areaId, questId, clearCount, clearLimitCount", "(1, 10, 1, 4)");
    EXPECT_TRUE(QuestDataManager::isOpenArea(2));
    EXPECT_FALSE(QuestDataManager::isAreaHaveBeenTo(2)) << "its first scene is unread";

    addRows<MstEventQuestRelationModel>("eventId, areaId, questId, enable",
                                        "(7, 1, 10, 1), (7, 2, 20, 1), (8, 1, 10, 0)");
    // Quest 10 brings its clearLimitCount of 4, without its clearCount of 1, and quest 20 has no
    // record. Event 8 gets 0 because its relation is disabled.
    EXPECT_EQ(QuestDataManager::getEventClearLimitCount(7), 4);
    EXPECT_EQ(QuestDataManager::getEventClearLimitCount(8), 0);
}

}  // namespace
