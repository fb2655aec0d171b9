/*
 * Checks how rows of reward tables become groups for a list: which rows belong together, which
 * group is the player's own or already reached, and what is missing for the next one. The fixture
 * or the test adds the rows, RewardTables makes the groups from them, and
 * RewardGroupList::findStart tells at which group the list opens.
 */
#include "ui/reward/RewardTables.h"

#include <gmock/gmock.h>

#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"
#include "db/models/master/arena/MstZurovezEraroStageRankingRewardModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRateRewardsModel.h"
#include "tests/kit/MasterDatabases.h"

namespace {

using testing::ElementsAre;

constexpr int64_t kSeason = 7;
constexpr const char* kStage = "ZurovezEraroStage::Final";

struct RewardTablesTest : testing::Test {
    RewardTablesTest() {
        // The rows are out of order on purpose, since the groups must come out from the best place
        // down. The two rows for place 1 become one group with two gifts, and the row of season 8
        // must not appear.
        addRows<MstZurovezEraroStageRankingRewardModel>(
            "zurovezEraroId, zurovezEraroStageType, minRanking, maxRanking, contentType, quantity",
            "(7, 'ZurovezEraroStage::Final', 11, 100, 'Jewel', 1),"
            "(7, 'ZurovezEraroStage::Final', 1, 1, 'Jewel', 9),"
            "(7, 'ZurovezEraroStage::Final', 2, 10, 'Jewel', 5),"
            "(7, 'ZurovezEraroStage::Final', 1, 1, 'GiftItem::Money', 9),"
            "(8, 'ZurovezEraroStage::Final', 1, 1, 'Jewel', 9)");
        addRows<MstZurovezEraroChallengeRewardModel>(
            "serverId, zurovezEraroId, conditionType, requiredConditionCount, contentType, "
            "quantity",
            "(1, 7, 1, 3, 'Jewel', 1), (2, 7, 1, 5, 'Jewel', 1), (3, 7, 2, 3, 'Jewel', 1),"
            "(4, 7, 2, 9, 'Jewel', 1)");
    }
    MasterDatabases databases;
};

TEST_F(RewardTablesTest, groupsPlacesAndTellsWhatIsMissingForTheNext) {
    // The 55 points belong to the group just above the player's own. Place 10 lies in 2 to 10, so
    // the first group tells 55. Place 500 is below all groups, so the last one does. Without a
    // place nothing is missing, and the list opens at the last group.
    const struct {
        int64_t rank;
        std::vector<int64_t> missing;
        size_t start;
    } cases[] = {{1, {0, 0, 0}, 0},                          // the best of all
                 {10, {55, 0, 0}, 1},                        // above his own
                 {50, {0, 55, 0}, 2}, {500, {0, 0, 55}, 2},  // below all
                 {-1, {0, 0, 0}, 2},                         // has no place at all
                 {0, {0, 0, 0}, 2}};
    for (const auto& [rank, missing, start] : cases) {
        SCOPED_TRACE(rank);
        const auto groups = RewardTables::arenaPlaces(kSeason, kStage, Standing::of(rank), 55);
        // An ASSERT, because the lines below reach into the groups by index.
        ASSERT_EQ(groups.size(), 3);
        EXPECT_EQ(groups[0].gifts.size(), 2);
        EXPECT_EQ(groups[0].condition, "１位");
        EXPECT_EQ(groups[1].condition, "２位〜１０位");
        std::vector<int64_t> told;
        for (const RewardGroup& group : groups) {
            told.push_back(group.missingPoints);
        }
        EXPECT_EQ(told, missing);
        EXPECT_EQ(RewardGroupList::findStart(groups), start);
    }
}

TEST_F(RewardTablesTest, leavesOutRatesWithoutNumbers) {
    // Two of the four rows have no numbers and are dropped. The others come out sorted, 0 to 10
    // first, and the rate 12.5 lies between 10.01 and 50, so the second group is the player's own.
    addRows<MstMapGameLeagueRankRateRewardsModel>(
        "leagueId, rankRateTop, rankRateBottom",
        "(3, 'NULL', 'NULL'), (3, '', ''), (3, '10.01', '50'), (3, '0', '10')");
    const auto groups = RewardTables::leagueRates(3, {.own = {.rate = "12.5"}});
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(groups[0].digits, "0:10");
    EXPECT_EQ(groups[0].band, "mapbattle_ranking_box_long_06.png");
    EXPECT_FALSE(groups[0].isOwn);
    EXPECT_TRUE(groups[1].isOwn);
}

TEST_F(RewardTablesTest, opensChallengesAtTheNextGoal) {
    // The goals are 3 and 5 of one kind, 3 and 9 of the other. Counts of 4 and 3 reach both goals
    // of 3, as an equal count is enough. Open goals stand before reached ones, and the list starts
    // at the last open one, index 1. With nothing reached that is 3, and with all reached it is 0.
    const auto groups = RewardTables::arenaChallenges(kSeason, 4, 3);
    std::vector<bool> reached;
    for (const RewardGroup& group : groups) {
        reached.push_back(group.isReached);
    }
    EXPECT_THAT(reached, ElementsAre(false, false, true, true));
    EXPECT_EQ(RewardGroupList::findStart(groups), 1);
    EXPECT_EQ(RewardGroupList::findStart(RewardTables::arenaChallenges(kSeason, 0, 0)), 3);
    EXPECT_EQ(RewardGroupList::findStart(RewardTables::arenaChallenges(kSeason, 9, 9)), 0);
}

}  // namespace
