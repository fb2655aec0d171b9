#include <gtest/gtest.h>

#include <algorithm>

#include "tests/road/DealtLife.h"
#include "tests/road/UsedDevice.h"

namespace {

using Answer = GameServer::Answer;

std::string nameOf(std::string text) {
    std::ranges::replace(text, ' ', '_');
    return text;
}

struct End {
    const char* name;
    Answer answer;
};

class RequestEnds : public testing::TestWithParam<End> {};

// However the server answers whatever costs or gives something, the game goes on, and both know the
// same afterwards.
TEST_P(RequestEnds, LeavePhoneAndServerInAgreement) {
    const UsedDevice device;
    ServerProcess::Plan plan;
    for (const Deal& deal : deals()) {
        plan.answers[deal.path] = GetParam().answer;
    }
    const ServerProcess server(plan);
    EXPECT_EQ(live(device.path(), server.address(), deals()), "");
    EXPECT_EQ(compareFigures(device.path(), server), "");
}

const End kEnds[] = {
    {"well", {}},
    {"offline", {.body = "", .connection = Answer::Connection::BreaksAtOnce, .times = 2}},
    {"unheard", {.connection = Answer::Connection::BreaksAtOnce, .times = 1}},
    {"by half", {.connection = Answer::Connection::BreaksHalfway, .times = 1}},
    {"damaged", {.connection = Answer::Connection::Garbles, .times = 1}},
    {"refused", {.status = 400, .body = "{}"}},
    {"late", {.delay = std::chrono::milliseconds(1500)}},
};
INSTANTIATE_TEST_SUITE_P(All, RequestEnds, testing::ValuesIn(kEnds),
                         [](const auto& info) { return nameOf(info.param.name); });

// What the server has given can't be stored, and no table can note that something is missing.
TEST(FullDiskTest, ThePhoneKnowsAfterwardsWhatWasDoneOnAFullDisk) {
    const UsedDevice device;
    const ServerProcess server;
    EXPECT_EQ(live(device.path(), server.address(), deals(), {.isFromHome = true}), "");
    EXPECT_EQ(compareFigures(device.path(), server), "");
}

class KilledRequest : public testing::TestWithParam<Deal> {};

// The server has done it, and nobody was there to hear of it.
TEST_P(KilledRequest, IsPutRightByTheNextStart) {
    const UsedDevice device;
    ServerProcess server({.lastRequest = GetParam().path});
    EXPECT_EQ(live(device.path(), server.address(), std::span(&GetParam(), 1), {}, &server.phone()),
              "killed");
    EXPECT_EQ(compareFigures(device.path(), server), "");
}

INSTANTIATE_TEST_SUITE_P(All, KilledRequest, testing::ValuesIn(deals().begin(), deals().end()),
                         [](const auto& info) { return nameOf(info.param.name); });

}  // namespace
