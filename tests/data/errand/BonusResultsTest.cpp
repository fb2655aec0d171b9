#include "data/errand/BonusResults.h"

#include "data/user/HeldTickets.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct BonusResultsTest : NewPlayer {};

// The server tells how many he has now, so the same reply may come twice.
TEST_F(BonusResultsTest, BringTicketsOnce) {
    const JsonTree results(
        R"([{"user_asset_type":"item_pirates_ticket","sync_data":[{"quantity":2,"total":14}]},)"
        R"({"user_asset_type":"item_trail_ticket","sync_data":[{"quantity":1,"total":3}]}])");
    for (int time = 0; time < 2; ++time) {
        creditBonusResults(results);
        EXPECT_EQ(HeldTickets::arenaTickets().count(), 14);
        EXPECT_EQ(HeldTickets::trailTickets().count(), 3);
    }
}

}  // namespace
