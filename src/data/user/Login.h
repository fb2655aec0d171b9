#pragma once

#include <cstdint>
#include <optional>

#include "data/user/UserDataManager.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"

// Registers this device on its first start and opens a session on every later one. Then the
// player's data come, and "done" gets them. Main thread only.
class Login {
public:
    static void login(RZHttpAgent& agent, UserDataManager::UserCallback done);
    // Ends the session on this device and forgets what belongs to it.
    static void logout();

    // The server's clock at the last login.
    static int64_t getCurrentLoginTime() { return m_loginTime; }
    // How many seconds the device's clock is ahead of the server's.
    static int64_t getLoginTimeGap() { return Clock::wallSeconds() - getServerTime(); }
    // The server's clock now, whatever the device's is set to. Replies that tell the time set it
    // right; without a session it is the device's.
    static int64_t getServerTime();
    static void setServerTime(int64_t time);
    static void takeServerTime(const ServerObject& reply);

private:
    static inline int64_t m_loginTime = 0;
    // What the server told last, and when that was by the device's sleepless clock.
    static inline std::optional<int64_t> m_toldTime;
    static inline int64_t m_toldAt = 0;
};
