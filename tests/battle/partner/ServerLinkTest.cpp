#include "battle/partner/ServerLink.h"

#include "battle/data/CoopBattle.h"
#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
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

// The popup's own retry would send it again without a look at what the partner has played since.
TEST_F(ServerLinkTest, SendsATurnOnceForEachAnswer) {
    constexpr const char* kPath = "/coops/update_sync_data";
    Quest::ServerLink link(*show(new Screen), {});
    std::optional<PartnerLink::End> end;
    const auto send = [&](const std::string& button) {
        end.reset();
        link.sendTurn("{}", true, [&end](PartnerLink::End how, const JsonTree&) { end = how; });
        EXPECT_TRUE(phone.runUntil([&] { return end || tapText(phone, button); }, 20));
        phone.runUntil([&] { return end.has_value(); }, 5);
        return end;
    };
    server.answer(kPath, {.connection = GameServer::Answer::Connection::BreaksAtOnce});
    EXPECT_EQ(send(rzresource::initialize::RETRY), PartnerLink::End::Failed);
    // One that the server refuses for ever holds nobody.
    server.answer(kPath, {.status = 500, .body = "{}"});
    EXPECT_EQ(send(rzresource::initialize::OK), PartnerLink::End::Failed);
    EXPECT_EQ(send(rzresource::common::ABORT), PartnerLink::End::Gone);
}

}  // namespace
