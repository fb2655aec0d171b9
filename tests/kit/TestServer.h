#pragma once

#include <functional>

#include "sample/server/GameServer.h"

// The stand-in game server, to which the application speaks for as long as the object lives. A
// request that it doesn't know fails the test.
class TestServer : public GameServer {
public:
    TestServer();
    ~TestServer();

    // Does the main thread's work until the condition holds. False when it doesn't within some
    // seconds.
    static bool wait(const std::function<bool()>& condition);
    // The requests since the last call, as "POST /users/sessions".
    std::vector<std::string> takePaths();
    // What they have brought to that path.
    std::vector<std::string> takeBodies(const std::string& path);
};
