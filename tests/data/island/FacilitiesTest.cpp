/*
 * Checks how the stock of a mining island's facilities follows from the moment at which the server
 * says it will be full. The fixture writes three facilities with their level rows, and
 * synchronise() answers the request with that moment, set some seconds from now. The tests then
 * read the result from the shared MiningIslandDataManager, so a sync has to come before a lookup.
 */
#include <gtest/gtest.h>

#include "data/island/MiningIslandDataManager.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct FacilitiesTest : NewPlayer {
    FacilitiesTest() {
        addRows<MstFacilityModel>("serverId, facilityType, maxStock, priority",
                                  "(1, 'Facility::Normal::Item', 10, 2),"
                                  "(2, 'Facility::Normal::Item', 10, 1),"
                                  "(3, 'Facility::Daily', 7, 3)");
        addRows<MstFacilityLevelModel>("facilityId, level, interval, quantity",
                                       "(1, 4, 600, 3), (2, 4, 600, 3), (3, 4, 0, 1)");
    }

    // All of them, whose stock is full so many seconds from now.
    void synchronise(int64_t seconds) {
        const lussetBase::util::LTDateTime time(Clock::wallSeconds() + seconds);
        std::string facilities;
        for (const int id : {1, 2, 3}) {
            facilities += (id == 1 ? "" : ",") + std::string(R"({"id":5,"facility_id":)") +
                          std::to_string(id) + R"(,"level":4,"max_stock_at":")" + time.toString() +
                          "\"}";
        }
        server.answer("/facilities", {200, R"({"user_facilities":[)" + facilities + "]}"});
        EXPECT_EQ(run([this](const AsyncCallback& done) {
                      island.syncUserFacilities(agent, true, done);
                  }),
                  ASYNC_RESULT_SUCCESS);
    }

    // As a member it is constructed before the constructor's body, which already adds rows.
    const MasterDatabases masters;
    MiningIslandDataManager& island = MiningIslandDataManager::getInstance();
};

// What an answer leaves out is as before.
TEST_F(FacilitiesTest, StayBuiltAfterAnIncompleteAnswer) {
    // Gives facility 1 its level 4 and user id 5, which the poorer answers below must not wipe
    // out.
    synchronise(1000);
    for (const char* const answer :
         {"{}", R"({"user_facilities":[]})", R"({"user_facilities":[{"facility_id":1}]})"}) {
        SCOPED_TRACE(answer);
        server.answer("/facilities", {200, answer});
        run([this](const AsyncCallback& done) { island.syncUserFacilities(agent, true, done); });
        const FacilityData* const facility = island.getFacilityData(1);
        EXPECT_EQ(facility->level, 4);
        EXPECT_EQ(facility->userFacilityId, 5u);
        EXPECT_EQ(facility->getNowStockCount(), 6);
    }
}

TEST_F(FacilitiesTest, FillTheirStockWithTime) {
    // Ten pieces at 3 per 600 seconds take four rounds, or 2400 seconds. With 1000 left, 1400 have
    // passed, which is two whole rounds and 6 pieces; the fourth round would make 12 and is capped
    // at 10. The daily facility has interval 0 and gets its 1 only when the time is reached.
    const struct {
        int64_t seconds;
        int stock;
        int daily;
    } cases[] = {{2400, 0, 0}, {1000, 6, 0}, {600, 9, 0}, {-1, 10, 1}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.seconds);
        synchronise(row.seconds);
        EXPECT_EQ(island.getFacilityData(1)->getNowStockCount(), row.stock);
        EXPECT_EQ(island.getFacilityData(3)->getNowStockCount(), row.daily);
        EXPECT_EQ(island.getFacilityData(1)->isAcceptable(), row.stock > 0);
        // This one is only worth the way when it is full.
        EXPECT_EQ(island.getFacilityData(2)->isAcceptable(), row.stock == 10);
    }
    // Priority 1 comes first, although facility 2 was added second.
    EXPECT_EQ(island.getFacilities().front().facilityId, 2);
    EXPECT_TRUE(island.isAcceptableFacilityItem());
    EXPECT_EQ(island.getFacilityData(9), nullptr);
}

TEST_F(FacilitiesTest, AreFullByTheServersClock) {
    constexpr int64_t kHour = 3600;
    for (const int64_t ahead : {kHour, -kHour}) {
        SCOPED_TRACE(ahead);
        // With the server an hour ahead, the phone's own clock would see 4600 seconds left and a
        // stock of 0; with it an hour behind, a stock of 10. Only the server's clock gives 6 both
        // times.
        Login::setServerTime(Clock::wallSeconds() + ahead);
        synchronise(ahead + 1000);
        EXPECT_EQ(island.getFacilityData(1)->getNowStockCount(), 6);
        EXPECT_FALSE(island.getFacilityData(3)->isAcceptable());
        synchronise(ahead - 1);
        EXPECT_EQ(island.getFacilityData(1)->getNowStockCount(), 10);
        EXPECT_TRUE(island.getFacilityData(3)->isAcceptable());
    }
}

}  // namespace
