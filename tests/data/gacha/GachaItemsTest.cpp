/*
 * Checks the goods that go with draws: medals that expire, coins with limits, and the times at
 * which chances change. Medals and coins come in through made-up server answers, and the tests
 * then look at the stored quantities. The reminders for medals are read from what the test phone
 * has recorded.
 */
#include <gmock/gmock.h>

#include "data/gacha/GashaProbabilityUpdateManager.h"
#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/user/UserCurrencies.h"
#include "framework/core/Clock.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::HasSubstr;
using testing::SizeIs;

struct MedalsTest : NewPlayer {
    int expire() {
        return run([this](const AsyncCallback& done) {
            medals.execLimitedGashaMedalExpirationProcess(agent, done);
        });
    }
    // Both entries expire at the same time, but the second has no quantity and must not count as a
    // medal.
    void answerMedals(int64_t secondsLeft) {
        const std::string time = std::to_string(Clock::wallSeconds() + secondsLeft);
        server.answer("/limited_gacha_medals/expire",
                      {200, R"({"limited_gacha_medals":[{"expire_at":)" + time +
                                R"(,"quantity":30},{"expire_at":)" + time + "}]}"});
    }
    // takeRecord hands the entries over, so a second count sees only what came after the first.
    size_t countReminders() {
        return std::ranges::count_if(phone.takeRecord(), [](const std::string& entry) {
            return entry.starts_with("notification: limited_gasha_medal");
        });
    }

    LimitedGashaMedalDataManager& medals = LimitedGashaMedalDataManager::getInstance();
};

TEST_F(MedalsTest, AreCountedAndRemindedOf) {
    constexpr int64_t kDay = 86'400;
    answerMedals(3 * kDay);
    // Drops what was recorded before, so that the count covers the expiry alone.
    phone.takeRecord();
    EXPECT_EQ(expire(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(countReminders(), 1u);
    EXPECT_THAT(medals.getAvailableMedals(), SizeIs(1));
    EXPECT_EQ(UserCurrencies::getLimitedGashaMedalQuantity(), 30);
    // Three days ahead isn't near yet, while one second less than a day, as answered below, is.
    EXPECT_FALSE(medals.hasNearingExpirationLimitedGashaMedal());
    EXPECT_FALSE(medals.hasUserMedalNumChangedFromLastSync());

    answerMedals(kDay - 1);
    EXPECT_EQ(expire(), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(medals.hasNearingExpirationLimitedGashaMedal());
    // A page that isn't the server's takes no medal away.
    server.answer("/limited_gacha_medals/expire", {200, "<html>"});
    EXPECT_EQ(expire(), ASYNC_RESULT_FAILURE);
    EXPECT_EQ(UserCurrencies::getLimitedGashaMedalQuantity(), 30);
}

TEST_F(MedalsTest, PayBeforeJewels) {
    // The price is 50 each time, and medals pay as much of it as they can: 30 held leave 20 for
    // jewels, and 80 held give only 50. A quantity below zero counts as none.
    const struct {
        int held;
        int64_t jewels;
        int64_t medals;
    } cases[] = {{30, 20, 30}, {80, 0, 50}, {0, 50, 0}, {-2, 50, 0}};
    for (const auto& row : cases) {
        UserCurrencies::saveLimitedGashaMedalQuantity(row.held);
        const auto price = LimitedGashaMedalDataManager::calcToBeConsumedJewelAndMedalNum(50);
        EXPECT_EQ(price.jewels, row.jewels) << row.held;
        EXPECT_EQ(price.medals, row.medals) << row.held;
    }
}

TEST_F(MedalsTest, CoinsStayWithinTheirLimits) {
    UserGashaCoinManager& coins = UserGashaCoinManager::getInstance();
    server.answer("/prize_exchange/current_gacha_coin",
                  {200, R"({"current_gacha_coin_red":99998,"current_gacha_coin_silver":-4})"});
    EXPECT_EQ(run([&](const AsyncCallback& done) { coins.syncUserGashaCoinData(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    coins.addGashaCoin(1, 5);
    coins.setGashaCoin(0, 7);
    // 99998 and 5 more would be 100003, which is cut to the limit.
    EXPECT_EQ(coins.getGashaCoinQuantity(1), 99'999);
    // The server's -4 is raised to 0.
    EXPECT_EQ(coins.getGashaCoinQuantity(2), 0);
    // There is no coin of kind 0, so setting it to 7 has no effect.
    EXPECT_EQ(coins.getGashaCoinQuantity(0), 0);
}

TEST_F(MedalsTest, ChancesChangeAtTheFirstTimeNamed) {
    auto& changes = GashaProbabilityUpdateManager::getInstance();
    changes.setGashaProbabilityStartTimeData(Json(
        "[{'gacha_id':3,'probability_start_at':50},{'gacha_id':3,'probability_start_at':60}]"));
    // The second row for gacha 3 doesn't replace the first. A gacha that no row names gives -1.
    EXPECT_EQ(changes.getStartTimeOfGashaProbability(3), 50);
    EXPECT_EQ(changes.getStartTimeOfGashaProbability(4), -1);
}

}  // namespace
