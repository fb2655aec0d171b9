/*
 * Checks how alliance members are given their places, how long an alliance has to wait before its
 * texts can be changed again, and how a list request carries on from the last line shown. The last
 * two go through AllianceRequests to the test server, and the wait also depends on the clock and
 * on the alliance id held by a singleton.
 */
#include <gmock/gmock.h>

#include "data/social/AllianceRequests.h"
#include "data/social/UserAllianceDataManager.h"
#include "framework/core/Clock.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/TestPhone.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

// Reads the places in the order in which the ranking function leaves the members, so its sorting
// is checked along with its numbers.
std::vector<int> places(void (*place)(std::vector<AllianceMember>&),
                        int64_t AllianceMember::*figure, std::vector<int64_t> values) {
    std::vector<AllianceMember> members(values.size());
    for (size_t i = 0; i < values.size(); ++i) {
        members[i].*figure = values[i];
    }
    place(members);
    std::vector<int> result;
    for (const AllianceMember& member : members) {
        result.push_back(member.place);
    }
    return result;
}

TEST(AllianceMembers, ShareAPlace) {
    // After two firsts comes place 2: a shared place uses up no others.
    EXPECT_THAT(places(placeByRaidPoints, &AllianceMember::raidPoints, {500, 500, 300, 100, 100}),
                ElementsAre(1, 1, 2, 3, 3));
    // Here a shared place does use up the next one, so 300 comes 4th after the two 900s. Scores of
    // 0 and below get place 0, which is none.
    EXPECT_THAT(places(placeByScore, &AllianceMember::score, {-1, 900, 0, 1200, 300, 900}),
                ElementsAre(1, 2, 2, 4, 0, 0));
}

struct AllianceTest : NewPlayer {
    // The id lives in a singleton and would otherwise follow the player into the next test.
    ~AllianceTest() override { UserAllianceDataManager::getInstance().setAllianceId(0); }
};

TEST_F(AllianceTest, ChangesItsTextsOnceInAWhile) {
    UserAllianceDataManager& own = UserAllianceDataManager::getInstance();
    own.setAllianceId(7);
    EXPECT_EQ(AllianceRequests::getMinutesToChange(), std::nullopt);
    server.answer("/alliance/update", {200, R"({"status":"ok"})"});
    EXPECT_EQ(run([this](const AsyncCallback& done) {
                  AllianceRequests::change({.name = "かもめ"}, agent, done);
              }),
              ASYNC_RESULT_SUCCESS);
    const auto afterSeconds = [](int64_t seconds) {
        Clock::advance(seconds * 1'000'000);
        return AllianceRequests::getMinutesToChange();
    };
    // The seconds add up over the calls. At 30 there are 4 minutes left, at 265 the answer is 0,
    // which still means waiting, and at 325 it is nullopt, which means free.
    EXPECT_EQ(afterSeconds(30), 4);
    EXPECT_EQ(afterSeconds(235), 0);
    // The wait belongs to alliance 7, so another alliance is free at once.
    own.setAllianceId(8);
    EXPECT_EQ(afterSeconds(0), std::nullopt);
    own.setAllianceId(7);
    EXPECT_EQ(afterSeconds(60), std::nullopt);
}

TEST_F(AllianceTest, ListGoesOnAfterItsLastLine) {
    using AllianceRequests::Order;
    // Each figure has a value of its own, so a request that took the wrong one would show it in
    // its path.
    AllianceLine last;
    last.data.id = 42;
    last.memberCount = 5;
    last.createdAt = 700;
    last.bountyUpdatedAt = 800;
    last.textsUpdatedAt = 900;
    for (const Order order : {Order::Members, Order::Founding, Order::LatestChange}) {
        run([&](const AsyncCallback& done) {
            AllianceRequests::fetchList({.order = order}, &last, agent, withoutAnswer(done));
        });
    }
    EXPECT_THAT(
        server.takePaths(),
        IsSupersetOf({"GET /alliances?order_type=1&member_count=5&total_bounty_updated_at=800"
                      "&alliance_id=42",
                      "GET /alliances?order_type=2&created_at=700",
                      "GET /alliances?order_type=3&info_updated_at=900&alliance_id=42"}));
}

}  // namespace
