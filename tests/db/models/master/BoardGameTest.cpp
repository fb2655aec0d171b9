/*
 * Puts a few rows into the board game tables and checks what the static lookups make of them. Each
 * block adds its rows before it asks, and mixes hits with ids that have no row, so the result of a
 * miss is fixed as well. Several inserts are out of order to show where a lookup sorts.
 */
#include "db/models/master/boardgame/MstMapGameBadgeModel.h"
#include "db/models/master/boardgame/MstMapGameCardBoostModel.h"
#include "db/models/master/boardgame/MstMapGameCardModel.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/boardgame/MstMapGameInformationModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRewardsModel.h"
#include "db/models/master/boardgame/MstMapGamePointBonusModel.h"
#include "db/models/master/boardgame/MstMapGamePointModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterBoardGameTest : public MasterTest {};

TEST_F(MasterBoardGameTest, knowsTheBoardGame) {
    using Badge = MstMapGameBadgeModel;
    // lowestRank is the last ranking a badge covers: 2 is past 1 and takes 'b', 11 is past 10 and
    // takes 'c'. Rankings below 1 or beyond 100 give an empty name.
    addRows<Badge>("lowestRank, fileName", "(100, 'c'), (1, 'a'), (10, 'b')");
    const std::map<int, std::string> badges{{-5, ""},  {0, ""},   {1, "a"},   {2, "b"},
                                            {10, "b"}, {11, "c"}, {100, "c"}, {101, ""}};
    for (const auto& [ranking, fileName] : badges) {
        EXPECT_EQ(Badge::getBadgeFileName(ranking), fileName) << ranking;
    }
    EXPECT_EQ(Badge::getLeagueType(7), 1);
    EXPECT_TRUE(Badge::isTopLeague(3));

    using Card = MstMapGameCardModel;
    addRows<Card>("serverId, name", "(3, 'net'), (5, 'map')");
    // The result follows the ids asked for, keeps the repeated 5 and skips the unknown 9.
    EXPECT_EQ(column(Card::getMapGameCardModels({5, 9, 3, 5}), &Card::serverId), (Ids{5, 3, 5}));
    EXPECT_FALSE(Card::getMapGameCardModel(9));
    addRows<MstMapGameCardBoostModel>("serverId, mapGameEventId, cardType",
                                      "(1, 7, 'A'), (2, 7, 'A'), (3, 7, 'B')");
    // Row 1 fails on its id and row 3 on its type, which leaves row 2.
    EXPECT_EQ(MstMapGameCardBoostModel::getMapGameCardBoosts(7, {2, 3}, "A").size(), 1);

    using Information = MstMapGameInformationModel;
    addRows<Information>("mapGameId, questDrops, mapDrops",
                         R"((1, 'x', '[{"content_type":"Jewel","content_id":2.5},)"
                         R"({"content_type":"jewel","content_id":4,"display":false}]'))");
    const auto information = Information::getInformationFromMapGameId(1);
    EXPECT_TRUE(information->getQuestDrops().empty());
    EXPECT_TRUE(information->getQuestDropCharacters().empty());
    const auto drops = information->getMapDrops();
    ASSERT_EQ(drops.size(), 2);
    EXPECT_EQ(drops[0].contentType, Information::CONTENT_TYPE_JEWEL);
    // A content_id of 2.5 is no whole number and gives -1.
    EXPECT_EQ(drops[0].contentId, -1);
    EXPECT_TRUE(drops[0].isDisplayed);
    // The type is compared with case, so "jewel" is unknown, but the drop stays in the list.
    EXPECT_EQ(drops[1].contentType, Information::CONTENT_TYPE_UNKNOWN);
    EXPECT_FALSE(Information::getInformationFromMapGameId(2));

    addRows<MstMapGameLeagueRankRewardsModel>("leagueId, rankTop", "(1, 4), (1, 1)");
    EXPECT_EQ(MstMapGameLeagueRankRewardsModel::getLeagueRankRewards(1).front().rankTop, 1);
    addRows<MstMapGamePointModel>("mapGameLeagueId, targetPoint", "(1, 100), (1, 300)");
    // Points come largest first, rank rewards smallest first.
    EXPECT_EQ(MstMapGamePointModel::getTotalPoints(1).front().targetPoint, 300);
    using Bonus = MstMapGamePointBonusModel;
    addRows<Bonus>("serverId, mapGameTotalPointId, pickup", "(1, 11, 0), (2, 11, 1), (3, 12, 0)");
    EXPECT_EQ(Bonus::getTotalPointBonuses(11).front().serverId, 2);
    EXPECT_EQ(Bonus::createTotalPointMainBonusModel(11)->serverId, 2);
    // Total point 12 has a bonus, but none with pickup set.
    EXPECT_FALSE(Bonus::createTotalPointMainBonusModel(12));
    EXPECT_FALSE(MstMapGameEventModel::getAvailableModel(kNow));
}

}  // namespace
