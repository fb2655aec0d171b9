#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <filesystem>

#include "tests/kit/DeviceFolder.h"
#include "tests/road/DealtLife.h"

namespace {

namespace fs = std::filesystem;

// Of somebody who has been home before.
const std::string& usedDevice() {
    static const DeviceFolder device;
    static const bool isUsed = [] {
        const GameServer server;
        return live(device.path(), server.address(), {}) == "";
    }();
    EXPECT_TRUE(isUsed);
    return device.path();
}

struct Device : DeviceFolder {
    Device() {
        fs::copy(usedDevice(), path(),
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }
};

TEST(RequestEnds, LeavePhoneAndServerInAgreement) {
    const Device device;
    const GameServer server;
    EXPECT_EQ(live(device.path(), server.address(), deals()), "");
    EXPECT_EQ(compareFigures(device.path(), server), "");
}

class KilledRequest : public testing::TestWithParam<Deal> {};

// The server has done it, and nobody was there to hear of it.
TEST_P(KilledRequest, IsPutRightByTheNextStart) {
    const Device device;
    GameServer server;
    std::atomic<int> process = 0;
    server.setObserver([&](const GameServer::Request& request) {
        if (request.path == GetParam().path && process > 0) {
            ::kill(process.exchange(0), SIGKILL);
        }
    });
    EXPECT_EQ(live(device.path(), server.address(), std::span(&GetParam(), 1), {}, &process),
              "killed");
    server.setObserver({});
    EXPECT_EQ(compareFigures(device.path(), server), "");
}

INSTANTIATE_TEST_SUITE_P(All, KilledRequest, testing::ValuesIn(deals().begin(), deals().end()),
                         [](const auto& info) {
                             std::string name = info.param.name;
                             std::ranges::replace(name, ' ', '_');
                             return name;
                         });

}  // namespace
