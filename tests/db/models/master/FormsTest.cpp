// The few forms that the questions to the master data are made of.

#include <gtest/gtest.h>

#include "db/master/MstArea.h"
#include "db/master/MstTeam.h"
#include "db/models/MasterTable.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "framework/core/UtilityForDateTime.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/MasterTest.h"

using UtilityForDateTime::getUnsetTime;

namespace {

using masterdb9::MstArea;
using masterdb9::MstTeam;

// GoogleTest constructs the fixture anew for each test, so each one starts with its own
// MasterDatabases.
struct MasterFormsTest : testing::Test {
    const MasterDatabases masters;
};

TEST_F(MasterFormsTest, givesRowsInOrderAndTheirColumns) {
    addRows<MstTeam>("serverId, teamRankId, name", "(5, 1, 'b'), (6, 2, 'c'), (7, 1, 'a')");
    EXPECT_EQ(findRows<MstTeam>().all(&MstTeam::serverId), (std::vector<int64_t>{5, 6, 7}));
    // Rows 5 and 7 both have rank 1. Row 5, named 'b', was added first, so 'a' can only come out
    // if the sort is applied before the first row is taken.
    EXPECT_EQ(findRows<MstTeam>(MstTeam::TeamRankId == 1).orderBy(MstTeam::Name).first()->name,
              "a");
    // Row 6 alone has rank 2 and leads; 5 and 7 tie on rank 1 and are expected in the order they
    // were added.
    EXPECT_EQ(findRows<MstTeam>().orderByDescending(MstTeam::TeamRankId).all(&MstTeam::serverId),
              (std::vector<int64_t>{6, 5, 7}));
    EXPECT_EQ(findRows<MstTeam>(MstTeam::ServerId == 6).first(&MstTeam::teamRankId, -1), 2);
    // No row has serverId 8, so the second argument of first comes back as the fallback.
    EXPECT_EQ(findRows<MstTeam>(MstTeam::ServerId == 8).first(&MstTeam::teamRankId, -1), -1);
    EXPECT_FALSE(findRows<MstTeam>(MstTeam::ServerId == 8).isExist());
}

TEST_F(MasterFormsTest, answersNothingWhenTheDatabaseFailsOrIsClosed) {
    const ExpectedErrors errors("MstTeam");
    addRows<MstTeam>("serverId", "(5)");
    // Renaming the table makes reads fail but keeps its row. The count of 1 after renaming it back
    // shows that the earlier 0 came from the failure, not from an empty table.
    MstTeam::Database::current->execute("ALTER TABLE MstTeam_ RENAME TO gone");
    EXPECT_TRUE(findRows<MstTeam>().all().empty());
    EXPECT_FALSE(findRows<MstTeam>().first());
    EXPECT_EQ(findRows<MstTeam>().count(), 0);
    MstTeam::Database::current->execute("ALTER TABLE gone RENAME TO MstTeam_");
    EXPECT_EQ(findRows<MstTeam>().count(), 1);
    MstTeam::Database::current.reset();
    EXPECT_FALSE(findRows<MstTeam>().isExist());
}

TEST_F(MasterFormsTest, readsACachedTableOnce) {
    const ExpectedErrors errors("MstTeam");
    MasterTable<MstTeam, &MstTeam::teamRankId> table;
    auto& database = *MstTeam::Database::current;
    database.execute("ALTER TABLE MstTeam_ RENAME TO gone");
    EXPECT_TRUE(table.all().empty());
    database.execute("ALTER TABLE gone RENAME TO MstTeam_");
    addRows<MstTeam>("serverId, teamRankId", "(5, 1), (6, 2), (7, 1)");
    EXPECT_EQ(table.all().size(), 3) << "a failed read was kept";
    EXPECT_EQ(table.of(1).size(), 2);
    EXPECT_EQ(table.first(1)->serverId, 5);
    EXPECT_EQ(table.first(3), nullptr);
    EXPECT_EQ(column(table.all(), &MstTeam::serverId), (std::vector<int64_t>{5, 6, 7}));
    // Grouped by teamRankId: rank 1 gives 5 and 7, then rank 2 gives 6, while all keeps table
    // order.
    EXPECT_EQ(column(table.allByKey(), &MstTeam::serverId), (std::vector<int64_t>{5, 7, 6}));

    database.execute("DELETE FROM MstTeam_");
    // The rows are gone from the database, yet the cache still answers 3 until emptyAll drops it.
    EXPECT_EQ(table.all().size(), 3);
    MasterCache::emptyAll();
    EXPECT_TRUE(table.all().empty());
}

TEST_F(MasterFormsTest, testsPeriodsInMemoryAndInTheDatabaseAlike) {
    const int64_t now = 1'700'000'000;
    // Both ends are inclusive: a period that starts or ends exactly at now is open. An unset end
    // leaves it open without limit, but then it does not count as scheduled.
    const struct {
        int64_t start, end;
        bool isOpen, isScheduled;
    } cases[] = {
        {now, now + 1, true, true},
        {now + 1, now + 2, false, false},
        {now - 1, now, true, true},
        {now - 2, now - 1, false, false},
        {getUnsetTime(), now, true, true},
        {now, getUnsetTime(), true, false},
        {getUnsetTime(), getUnsetTime(), true, false},
        {now + 1, getUnsetTime(), false, false},
    };
    for (const auto& row : cases) {
        // Each pass must leave just one row, or isExist could be answered by the row of an earlier
        // case.
        MstArea::Database::current->execute("DELETE FROM MstArea_");
        addRows<MstArea>("startAt, endAt",
                         "(" + std::to_string(row.start) + "," + std::to_string(row.end) + ")");
        SCOPED_TRACE(*findRows<MstArea>().first());
        EXPECT_EQ(isOpen(now, *findRows<MstArea>().first()), row.isOpen);
        EXPECT_EQ(findRows<MstArea>(isOpen<MstArea>(now)).isExist(), row.isOpen);
        EXPECT_EQ(findRows<MstArea>(isScheduled<MstArea>(now)).isExist(), row.isScheduled);
    }
}

}  // namespace
