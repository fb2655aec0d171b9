#include "battle/partner/ServerLink.h"

#include "battle/data/CoopBattle.h"
#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"

namespace {

using Quest::PartnerLink;

struct ServerLinkTest : FrameTest {};

// The battle goes on below, and the turn is asked for again by itself.
TEST_F(ServerLinkTest, AsksNobodyUnderMaintenanceUntilItHasTriedForLong) {
    server.answer("/coops/get_sync_data", {.status = 503, .body = "{}"});
    Quest::ServerLink link(*show(new Screen), {});
    std::optional<PartnerLink::End> end;
    const auto fetch = [&](bool asksPlayer) {
        end.reset();
        link.fetchTurn(false, "", asksPlayer,
                       [&end](PartnerLink::End how, const JsonTree&) { end = how; });
        phone.runUntil([&] { return end || isShown(rzresource::initialize::RETRY); }, 20);
    };
    fetch(false);
    EXPECT_EQ(end, PartnerLink::End::Failed);
    fetch(true);
    EXPECT_FALSE(end);
    EXPECT_TRUE(isShown(rzresource::initialize::RETRY));
}

}  // namespace
