#pragma once

#include <gtest/gtest.h>

#include "data/user/Login.h"
#include "db/device/DeviceDatabase.h"
#include "db/user/KorvelDatabase.h"
#include "framework/core/Clock.h"
#include "net/stores/LocalDatabases.h"
#include "tests/kit/PhoneTaps.h"
#include "tests/kit/TestOverlay.h"
#include "tests/kit/TestServer.h"

// For a request whose callback also brings an answer, which a test has no use for.
inline auto withoutAnswer(AsyncCallback done) {
    return [done = std::move(done)](RZHttpAgent& agent, ASYNC_RESULT result, const auto&...) {
        done(agent, result);
    };
}

// A fixture for data managers and screens: the phone of a player who starts the game for the first
// time, with the game server at hand.
class NewPlayer : public testing::Test, protected PhoneTaps {
protected:
    NewPlayer() {
        // Tests without a phone let the clock go, and much ends with its day.
        Clock::hold(kNoonInJapan * 1'000'000);
        using LocalDatabases::Opening;
        EXPECT_TRUE(LocalDatabases::openDeviceDatabase() == Opening::Open
                        ? LocalDatabases::reCreateDeviceDatabase()
                        : LocalDatabases::createDeviceDatabase());
        EXPECT_TRUE(LocalDatabases::openDatabase() == Opening::Open
                        ? LocalDatabases::reCreateDatabase()
                        : LocalDatabases::createDatabase());
        Login::logout();
    }
    ~NewPlayer() override {
        devicedb::DeviceDatabase::current.reset();
        korveldb::KorvelDatabase::current.reset();
    }

    // Draws frames until the request has called back or a popup asks for the player; -1 then.
    template <class Request>
    int run(Request request) {
        const auto end = send(request);
        EXPECT_TRUE(phone.runUntil([&] { return *end || overlay.popup; }, kPatience));
        return end->value_or(-1);
    }

    // Says OK to every popup until the request has called back; -1 when that led to the title.
    template <class Request>
    int runToEnd(Request request) {
        const auto end = send(request);
        const auto hasEnded = [&] { return *end || overlay.isAtTitle; };
        while (!hasEnded() &&
               phone.runUntil([&] { return hasEnded() || overlay.popup; }, kPatience)) {
            if (overlay.popup) {
                overlay.press(POPUP_BUTTON_OK);
            }
        }
        EXPECT_TRUE(hasEnded());
        return end->value_or(-1);
    }

    // The phone learns what the server knows of its player.
    int syncUserData(bool isAfterLogin = false);

    TestServer server;
    TestOverlay overlay;
    RZHttpAgent& agent = RZHttpAgent::getInstance();

private:
    // Seconds; only a request that hangs takes so long, however busy the machine.
    static constexpr double kPatience = 120;

    // A late answer finds its place even when the test has given up.
    template <class Request>
    std::shared_ptr<std::optional<int>> send(Request& request) {
        const auto end = std::make_shared<std::optional<int>>();
        request([end](RZHttpAgent&, ASYNC_RESULT result) { *end = result; });
        return end;
    }
};
