/*
 * Checks how the server's counters for a quest are stored, and how repeated rows for one quest are
 * brought down to a single one.
 */
#include "db/models/user/UserQuestModel.h"

#include "db/models/Rows.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/MasterTest.h"

namespace {

class QuestRecordsTest : public MasterTest {};

// Of several rows for one quest, which earlier versions could store, the one with most clears
// counts.
TEST_F(QuestRecordsTest, keepTriesAndClears) {
    const JsonTree tried(R"({"counter":1,"clear_counter":0})");
    const JsonTree cleared(R"({"counter":2,"clear_counter":1})");
    const JsonTree again(R"({"counter":3,"clear_counter":2})");
    UserQuestModel::save({1, 10}, tried);
    EXPECT_FALSE(UserQuestModel::isClearQuest({1, 10}));
    UserQuestModel::save({1, 10}, cleared);
    UserQuestModel::save({1, 10}, again);
    UserQuestModel::save({2, 10}, tried);
    // Goes past save on purpose, as save updates the row of a quest it already knows. The new row
    // has fewer clears, so the one with 3 tries and 2 clears must stay.
    addRows<UserQuestModel>("areaId, questId, tryCount, clearCount", "(1, 10, 1, 0)");
    UserQuestModel::removeRepeated();

    const auto rows = findRows<UserQuestModel>().orderBy(UserQuestModel::AreaId).all();
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].tryCount, 3);
    EXPECT_EQ(rows[0].clearCount, 2);
    // The time of the clear is taken from the test clock.
    EXPECT_EQ(rows[0].clearTimestamp->timeStamp(), kNow);
    EXPECT_EQ(rows[1].clearCount, 0);
}

}  // namespace
