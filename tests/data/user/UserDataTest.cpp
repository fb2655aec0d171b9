/*
 * Checks the player's own data: figures worked out on reading, such as stamina and free draws
 * left, and the rules for saving them. The first tests use plain objects, while the others write
 * to the local database of a new player and read it back. Stamina depends on the server's time
 * held by Login, which is shared between tests and has to be put back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/user/Login.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"
#include "net/http/StorageFault.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

TEST(UserDataObjectTest, letsStaminaGrowWithTheClock) {
    testPhone();  // its clock stands
    // Also when it is an hour slow.
    const int64_t now = Clock::wallSeconds() + 3600;
    Login::setServerTime(now);
    struct Case {
        const char* name;
        Stamina stamina;
        int current;
        int wait;
    };
    // A stamina here is its maximum, the stored value, the seconds per point and the time of the
    // last healing. In the first case 1000 seconds give 3 points of 300, so 5 becomes 8, and the
    // 100 left over make the wait 200. A healing 10 seconds ahead adds to the wait, 310, but takes
    // no points away. With 0 seconds per point nothing grows and the wait is 0.
    const Case cases[] = {
        {"grows", {20, 5, 300, now - 1000}, 8, 200},
        {"stops at the maximum", {20, 5, 300, now - 10'000}, 20, 200},
        {"keeps what is beyond it", {20, 25, 300, now}, 25, 300},
        {"healed in the future", {20, 5, 300, now + 10}, 5, 310},
        {"loses nothing when the clock goes back", {20, 5, 300, now + 1000}, 5, 400},
        {"never grows", {20, 5, 0, now - 1000}, 5, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(c.stamina.current(), c.current);
        EXPECT_EQ(c.stamina.secondsToNextHeal(), c.wait);
        EXPECT_EQ(c.stamina.isMax(), c.current >= 20);
    }
    // Sets the time right again for the tests that follow in the same process.
    Login::setServerTime(Clock::wallSeconds());
}

TEST(UserDataObjectTest, findsTheDrawsThatSchedulesHaveLeft) {
    UserDataObject user;
    EXPECT_EQ(user.getFreeGachaRemainCount(7), 0);
    user.setFreeGachaSchedules(R"([{"gacha_free_schedule_id":7,"remain_draw_count":2}])");
    EXPECT_EQ(user.getFreeGachaRemainCount(7), 2);
    EXPECT_EQ(user.getFreeGachaRemainCount(8), 0);
    user.setBeginnerFreeGachaSchedules(
        R"({"current_term":null,"next_term":{"gacha_free_schedule_id":4,"remain_draw_count":1}})");
    // A term that is null has no schedule, told as -1. Draws left are found only if both the term
    // and the id fit, otherwise 0.
    EXPECT_EQ(user.getBeginnerFreeGashaScheduleId("current_term"), -1);
    EXPECT_EQ(user.getBeginnerFreeGashaScheduleId("next_term"), 4);
    EXPECT_EQ(user.getBeginnerFreeGachaRemainCount("next_term", 4), 1);
    EXPECT_EQ(user.getBeginnerFreeGachaRemainCount("next_term", 5), 0);
}

// Nothing has to be repaired when the file can't be read for a moment.
TEST_F(NewPlayer, whoChangesAFigureIsToldWhetherHisRowIsBroken) {
    UserModel::change(&UserModel::nickname, "Name");
    korveldb::KorvelDatabase other(
        "sqlite3", LocalDatabases::createDBParam(LocalDatabases::getDatabasePath()));
    // The exclusive lock of this second connection keeps the change below from going through, so
    // it has to throw.
    other.execute("BEGIN EXCLUSIVE");
    try {
        UserModel::change(&UserModel::nickname, "Other");
        ADD_FAILURE();
    } catch (const litesql::Except& error) {
        EXPECT_EQ(resultOf(error), ASYNC_RESULT_FAILURE);
    }
    // The lock must go before the name is read again.
    other.execute("ROLLBACK");
    EXPECT_EQ(UserModel::getSelf().nickname.value(), "Name");
}

struct UserDataTest : NewPlayer {
    UserDataTest() {
        UserModel user = UserModel::getSelf();
        user.maxFellowshipPoint = 100;
        user.maxShipParts = 10;
        user.update();
    }

    UserDataManager& manager = UserDataManager::getInstance();
};

TEST_F(UserDataTest, keepsFiguresWithinTheirLimits) {
    UserCurrencies::addFriendPoint(70);
    UserCurrencies::addFriendPoint(70);
    // 70 and 70 would be 140, but the limit set in the fixture is 100. Saving -5 likewise ends at
    // 0.
    EXPECT_EQ(manager.createUserData().getFriendPoint(), 100);
    UserCurrencies::saveFriendPoint(-5);
    EXPECT_EQ(manager.createUserData().getFriendPoint(), 0);

    UserCurrencies::addShipParts(1014, 20);
    // Item 1014 goes to the super parts alone, and 10 of the 20 fit.
    EXPECT_EQ(UserCurrencies::getSuperShipPartsNum(), 10);
    EXPECT_EQ(UserCurrencies::getNormalShipPartsNum(), 0);

    UserCurrencies::saveStockPlusPoint(4, 0, 0);
    // 4 - 10 would be -6 and is kept at 0, without holding back the 3 added beside it.
    UserCurrencies::addStockPlusPoint(-10, 3, 0);
    EXPECT_EQ(manager.createUserData().getStockPlusAttack(), 0);
    EXPECT_EQ(manager.createUserData().getStockPlusStamina(), 3);
}

TEST_F(UserDataTest, leavesThePlayerAloneWithoutNews) {
    manager.saveUserName("tester");
    manager.saveUserJSON(nullptr);
    UserCurrencies::saveMaxPlusValue(Json("{'max_plus_stamina':7}"));
    // A member that is null changes nothing: the total of 207 still has the 7 saved before, beside
    // 200 from the other limits.
    UserCurrencies::saveMaxPlusValue(ServerObject(Json("{'a':null}")).member("a"));
    const UserDataObject user = manager.createUserData();
    EXPECT_EQ(user.getUserName(), "tester");
    EXPECT_EQ(user.getMaxPlusValue(), 207);
}

TEST_F(UserDataTest, convertsTheCharactersOnce) {
    EXPECT_TRUE(manager.isNeedUserCharaConvert1120());
    manager.doneUserCharaConvert1120();
    EXPECT_FALSE(manager.isNeedUserCharaConvert1120());
}

}  // namespace
