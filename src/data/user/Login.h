#pragma once

#include <cstdint>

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

    // The server's clock at the last login, and how many seconds the device's was ahead of it.
    static int64_t getCurrentLoginTime() { return m_loginTime; }
    static int64_t getLoginTimeGap() { return m_timeGap; }
    // The server's clock now. Replies that tell the time set it right.
    static int64_t getServerTime() { return Clock::wallSeconds() - m_clockGap; }
    static void setServerTime(int64_t time) { m_clockGap = Clock::wallSeconds() - time; }
    static void takeServerTime(const ServerObject& reply);

private:
    static inline int64_t m_loginTime = 0;
    static inline int64_t m_timeGap = 0;
    static inline int64_t m_clockGap = 0;
};
