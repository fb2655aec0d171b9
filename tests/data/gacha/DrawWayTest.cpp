/*
 * Checks which ways of drawing a gasha offers to a player, and at what price. Tests write the
 * gasha as master rows, set the player's means through a user reply or a manager, and compare the
 * list from getDrawWays. The numbers sit on the edges, where one point more or less changes what
 * can be paid.
 */
#include "data/gacha/DrawWay.h"

#include <gmock/gmock.h>

#include "data/gacha/StepUpGashaManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/shop/MstGashaGroupModel.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;
using Currency = DrawWay::Currency;

struct DrawWayTest : NewPlayer {
    DrawWayTest() { TutorialProgress::set(TutorialProgress::kAllDone); }
    // The members are pasted in after the level, so the text has to begin with a comma.
    void setUser(const std::string& members) {
        UserDataManager::getInstance().saveUserJSON(Json("{'id': 1, 'level': 42" + members + "}"));
    }
    std::vector<DrawWay> getWays(int64_t gashaId) {
        const auto gasha = GashaOffers::find(gashaId, Clock::wallSeconds());
        // A gasha that isn't offered gives an empty list, so a check fails instead of following a
        // null pointer.
        return gasha ? getDrawWays(*gasha, UserDataManager::getInstance().createUserData())
                     : std::vector<DrawWay>();
    }

    const MasterDatabases masters;
};

TEST_F(DrawWayTest, costsWhatItsStepCosts) {
    // Gasha 5 has no price of its own for ten draws, so they cost 10 times 5. Its steps are
    // disabled and long over as offers, yet they still set the price.
    addRows<MstGashaModel>(
        "uniqueId, pointName, enable, startAt, endAt, requiredPoint, continuousTryCount, "
        "continuousTryRequiredPoint",
        "(5, 'DPOINT', 1, 1, 253402214400, 5, 10, 0),"
        "(51, 'STEP', 0, 1, 1, 5, 10, 30),"
        "(52, 'STEP', 0, 1, 1, 5, 10, 0)");
    addRows<MstGashaGroupModel>("parentGashaId, gashaId, step", "(5, 51, 1), (5, 52, 3)");
    setUser(", 'dpoint': 40");
    auto& steps = StepUpGashaManager::getInstance();
    // After n draws step n + 1 is due. Step 1 costs 30, and step 3 is free, since a 0 there is a
    // real price. Steps 2 and 4 have no row, so the usual 50 applies, more than the 40 jewels
    // held.
    const struct {
        int drawn;
        int64_t price;
        bool isAffordable;
    } cases[] = {{0, 30, true}, {1, 50, false}, {2, 0, true}, {3, 50, false}};
    for (const auto& [drawn, price, isAffordable] : cases) {
        steps.updateStepUpGashaData(5, drawn, 0);
        EXPECT_THAT(getWays(5),
                    ElementsAre(DrawWay{.price = 5},
                                DrawWay{.count = 10, .price = price, .isAffordable = isAffordable}))
            << drawn;
    }
}

TEST_F(DrawWayTest, takesMedalsBeforeJewels) {
    addRows<MstGashaModel>(
        "uniqueId, pointName, enable, startAt, endAt, requiredPoint, "
        "continuousTryCount",
        "(5, 'DPOINT', 1, 1, 253402214400, 5, 10)");
    setUser(", 'dpoint': 38, 'limited_gacha_medal': 12");
    // Ten draws cost 50: the 12 medals go first and the 38 jewels pay exactly the rest. With 37,
    // as below, one is lacking.
    EXPECT_THAT(getWays(5), ElementsAre(DrawWay{.price = 5, .medals = 5},
                                        DrawWay{.count = 10, .price = 50, .medals = 12}));
    setUser(", 'dpoint': 37, 'limited_gacha_medal': 12");
    EXPECT_FALSE(getWays(5).back().isAffordable);
}

TEST_F(DrawWayTest, sellsSingleDrawsForAuroraJewels) {
    addRows<MstGashaModel>("uniqueId, pointName, enable, startAt, endAt, requiredPoint",
                           "(5, 'SUPERJEWEL', 1, 1, 253402214400, 5)");
    setUser(", 'current_super_jewel': 4");
    EXPECT_THAT(
        getWays(5),
        ElementsAre(DrawWay{.currency = Currency::SuperJewels, .price = 5, .isAffordable = false}));
}

TEST_F(DrawWayTest, drawsAsManyAsFriendPointsAllow) {
    addRows<MstGashaModel>(
        "uniqueId, pointName, enable, startAt, endAt, requiredPoint, "
        "tryCountExceedable, conditionExists",
        "(5, 'FELLOWSHIP', 1, 1, 253402214400, 200, 1, 0)");
    // At 200 points a draw, 900 allow 4 and 3000 allow 15, listed after the fixed 1 and 10. 99999
    // would pay for 499, but 100 is the limit. The single draw is listed even with 0 points.
    const struct {
        int points;
        std::vector<int> counts;
    } cases[] = {{0, {1}}, {399, {1}}, {900, {1, 4}}, {3000, {1, 10, 15}}, {99999, {1, 10, 100}}};
    for (const auto& [points, counts] : cases) {
        setUser(", 'current_fellowship_point': " + std::to_string(points));
        std::vector<int> found;
        for (const DrawWay& way : getWays(5)) {
            found.push_back(way.count);
            EXPECT_EQ(way.isAffordable, way.price <= points);
        }
        EXPECT_EQ(found, counts) << points;
    }
}

TEST_F(DrawWayTest, warnsOfCoinsThatWouldBeLost) {
    addRows<MstGashaModel>(
        "uniqueId, pointName, enable, startAt, endAt, requiredPoint, "
        "continuousTryCount, coinType, coinQuantity",
        "(5, 'DPOINT', 1, 1, 253402214400, 5, 10, 1, 10)");
    setUser(", 'dpoint': 100");
    auto& coins = UserGashaCoinManager::getInstance();
    // The manager may hold coins already, so only the difference up to 50 below the limit is
    // added.
    coins.addGashaCoin(1,
                       DrawWay::MOST_COINS - 50 - static_cast<int>(coins.getGashaCoinQuantity(1)));
    const std::vector<DrawWay> ways = getWays(5);
    ASSERT_EQ(ways.size(), 2U);
    // One draw brings 10 coins and fits into the 50 that are free; ten bring 100 and don't.
    EXPECT_FALSE(ways[0].overflowsCoins);
    EXPECT_TRUE(ways[1].overflowsCoins);
}

}  // namespace
