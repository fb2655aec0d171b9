/*
 * Checks the purchase of a jewel offer when answers get lost or refused, and the list of offers in
 * a running cycle. In the purchase tests release() makes one attempt at the same offer and returns
 * its outcome, while the server's answers are scripted and the bodies sent are compared. An equal
 * body is the same payment tried again, a different one a new payment. Attempts build on each
 * other: what a refusal means depends on whether the one before was left open.
 */
#include "data/quest/JewelOffers.h"

#include <gmock/gmock.h>

#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

constexpr const char* kExecute = "/jewel_events/7/execute";

class JewelOffersTest : public NewPlayer {
protected:
    JewelRelease release() {
        JewelRelease result{};
        runToEnd([&](const AsyncCallback& done) {
            releaseJewelOffer(agent, {.jewelEventId = 7, .scheduleId = 5, .price = 3},
                              [&result, done](RZHttpAgent& same, JewelRelease end) {
                                  result = end;
                                  // Ends the run as a success whatever the outcome, which travels
                                  // through result instead.
                                  done(same, ASYNC_RESULT_SUCCESS);
                              });
        });
        return result;
    }

    const MasterDatabases masters;
};

TEST_F(JewelOffersTest, nobodyPaysTwiceForALostAnswer) {
    const struct {
        int status;
        bool isSamePayment;
    } cases[] = {{500, true}, {400, false}};
    // After a 500 the jewels may have been taken, so the next try repeats the body; a 400 is a
    // clear refusal, and the next try is a new payment.
    for (const auto& [status, isSamePayment] : cases) {
        SCOPED_TRACE(status);
        server.answer(kExecute, {.status = status, .body = "{}", .times = 1});
        EXPECT_EQ(release(), JewelRelease::Failed);
        EXPECT_EQ(release(), JewelRelease::Done);
        const std::vector<std::string> payments = server.takeBodies(kExecute);
        ASSERT_EQ(payments.size(), 2u);
        EXPECT_EQ(payments[0] == payments[1], isSamePayment);
    }
}

// The server refuses the number by which it has taken the jewels before.
TEST_F(JewelOffersTest, aRefusedSecondTryMayBePaid) {
    const std::string releases = R"({"user_jewel_events":[{"id":3,"jewel_event_id":7,)"
                                 R"("jewel_event_schedule_id":5,"released_count":1}]})";
    server.answer(kExecute,
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    EXPECT_EQ(release(), JewelRelease::Failed);
    server.answer(kExecute, {.status = 400, .body = "{}", .times = 2});
    // A refusal after a lost answer may mean that the first try was paid, so the releases are
    // asked for. While that fails too the payment stays open; a released_count of 1 then settles
    // it as done.
    server.answer("/user_jewel_events", {.status = 500, .times = 1});
    EXPECT_EQ(release(), JewelRelease::Failed) << "nobody knows";
    server.answer("/user_jewel_events", {200, releases});
    EXPECT_EQ(release(), JewelRelease::Done);
    std::vector<std::string> payments = server.takeBodies(kExecute);
    // Lost, refused and refused again: three requests with one body.
    ASSERT_EQ(payments.size(), 3u);
    EXPECT_THAT(payments, testing::Each(payments[0]));

    EXPECT_EQ(release(), JewelRelease::Done) << "once more, for new jewels";
    EXPECT_NE(server.takeBodies(kExecute).at(0), payments[0]);
}

TEST_F(JewelOffersTest, nothingIsPaidWhileTheClockIsWrong) {
    server.answer("/jewel_events/7/confirm.json",
                  {200, R"({"transaction_id":9,"current_time":"2001/01/01 00:00:00"})"});
    EXPECT_EQ(release(), JewelRelease::ClockIsWrong);
    EXPECT_TRUE(server.takeBodies(kExecute).empty());
}

// In the third hour of a schedule that begins anew each hour.
TEST_F(JewelOffersTest, eachCycleHasReleasesOfItsOwn) {
    // 9000 seconds are two and a half cycles of 3600.
    const int64_t start = Clock::wallSeconds() - 9000;
    addRows<MstJewelEventScheduleModel>(
        "uniqueId, groupId, interval, sequence, startAt, endAt",
        "(5, 6, 3600, 1, " + std::to_string(start) + ", " + std::to_string(start + 99999) + ")");
    addRows<MstJewelEventModel>(
        "uniqueId, eventId, groupId, requireJewel, releaseLimit, releaseSecond, alertMessage",
        "(7, 11, 6, 3, 2, 1800, ''), (8, 12, 9, 3, 2, 1800, '')");
    // Loop 2 has used up its 2 releases, but only loop 3 counts now: 2 allowed less 1 made leaves
    // 1.
    addRows<UserJewelEventModel>(
        "uniqueId, jewelEventId, jewelEventScheduleId, scheduleLoop, releaseCount, startAt",
        "(1, 7, 5, 2, 2, 0), (2, 7, 5, 3, 1, 0)");
    const std::vector<JewelOffer> offers = getJewelOffers();
    ASSERT_EQ(offers.size(), 1u) << "the other one belongs to no schedule";
    EXPECT_EQ(offers[0].releasesLeft, 1);
    // The end of the third cycle, not the endAt of the schedule.
    EXPECT_EQ(offers[0].finishTime, start + 3 * 3600);
}

}  // namespace
