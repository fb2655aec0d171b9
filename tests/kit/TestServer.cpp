/*
 * Directs the application at this server on construction, closes the running session, and then
 * lets tests drive the traffic. wait() alternates between testing a condition and doing the main
 * thread's posted work, because callbacks arrive only when that work is done. takePaths() and
 * takeBodies() both empty the same log of requests, so whatever one of them has read is gone for
 * the other.
 */
#include "tests/kit/TestServer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "data/user/Login.h"
#include "engine/JniHelper.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/MainThread.h"
#include "net/session/Session.h"
#include "tests/kit/TestPhone.h"

namespace {

constexpr std::chrono::seconds kPatience(120);

}  // namespace

TestServer::TestServer() {
    KorvelCommon::m_host_app = address();
    Session::instance().close();
    // Its clock is the phone's.
    Login::setServerTime(Clock::wallSeconds());
}

TestServer::~TestServer() {
    // ADD_FAILURE records and goes on, so each unknown request gets its own message and nothing is
    // thrown from the destructor.
    for (const std::string& request : takeUnknown()) {
        ADD_FAILURE() << "the game server doesn't know " << request;
    }
}

bool TestServer::wait(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    while (!condition()) {
        // The deadline is looked at only after the condition has failed, so one that already holds
        // returns true without any work.
        if (std::chrono::steady_clock::now() > end) {
            return false;
        }
        if (engine::JniHelper::environment()) {
            testPhone().frame();  // once a test has started it, only the phone fetches posted work
        } else {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            runPostedWork();
        }
    }
    return true;
}

std::vector<std::string> TestServer::takePaths() {
    std::vector<std::string> paths;
    for (const Request& request : takeRequests()) {
        paths.push_back(request.method + " " + request.path);
    }
    return paths;
}

std::vector<std::string> TestServer::takeBodies(const std::string& path) {
    std::vector<std::string> bodies;
    for (const Request& request : takeRequests()) {
        // Requests to other paths, or without a body, are dropped from the log as well.
        if (request.path == path && !request.body.empty()) {
            bodies.push_back(request.body);
        }
    }
    return bodies;
}
