#pragma once

#include <gtest/gtest.h>

#include "data/start/Login.h"
#include "db/device/DeviceDatabase.h"
#include "db/user/KorvelDatabase.h"
#include "net/stores/LocalDatabases.h"
#include "tests/kit/TestOverlay.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/TestServer.h"

// A fixture for data managers and screens: the phone of a player who starts the game for the first
// time, with the game server at hand.
class NewPlayer : public testing::Test {
protected:
    NewPlayer() {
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
        std::optional<int> end;
        request([&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; });
        EXPECT_TRUE(phone.runUntil([&] { return end || overlay.popup; }, 120));
        return end.value_or(-1);
    }

    // Says OK to every popup until the request has called back; -1 when that led to the title.
    template <class Request>
    int runToEnd(Request request) {
        std::optional<int> end;
        request([&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; });
        const auto hasEnded = [&] { return end || overlay.isAtTitle; };
        while (!hasEnded() && phone.runUntil([&] { return hasEnded() || overlay.popup; }, 120)) {
            if (overlay.popup) {
                overlay.press(POPUP_BUTTON_OK);
            }
        }
        EXPECT_TRUE(hasEnded());
        return end.value_or(-1);
    }

    Phone& phone = testPhone();
    TestServer server;
    TestOverlay overlay;
    RZHttpAgent& agent = RZHttpAgent::getInstance();
};
