#include <gmock/gmock.h>

#include "data/start/EventResults.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"

namespace {

// Four events have ended while he was away. The server tells it once, and he comes home.
TEST(Road, TellsHowEventsHaveEnded) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path(), 640, 960, "finisher");
        const auto& results = EventResults::getInstance();
        ASSERT_TRUE(player.goesOnUntil([&] { return !results.isEmpty(); }));
        // The alliances' arena event has two films.
        constexpr int kShown = 5;
        ASSERT_TRUE(player.goesOnUntil([] { return isShown("に開催していたランキング"); }));
        for (int shown = 1; shown <= kShown; ++shown) {
            player.phone.run(5);
            player.look("event-result-" + std::to_string(shown));
            if (!tapText(player.phone, rzresource::common::OK_STR)) {
                player.phone.tap(160, 113);
                player.phone.tap(160, 75);
            }
        }
        EXPECT_TRUE(results.isEmpty());
        EXPECT_THAT(player.server.player()->notes.at("rankings").at("results"), testing::IsEmpty());
        // The results say that the gifts are in his inbox.
        const auto& mails = player.server.player()->notes.at("mails");
        EXPECT_EQ(std::ranges::count(mails, "ランキング報酬",
                                     [](const auto& mail) { return mail.value("title", ""); }),
                  4);
        EXPECT_TRUE(player.comesHome());
    });
}

}  // namespace
