#pragma once

#include "net/http/ServerCall.h"

// What the server knows of something that was interrupted, as a battle.
enum class SessionState {
    Exists,
    Gone,
    Unknown,  // no sensible answer: to be asked again at the next start
};

// Asks up to three times; the statuses in "goneStatuses" mean that the session is gone. "read"
// takes the reply of a session that exists.
using SessionCallback = std::function<void(RZHttpAgent&, SessionState)>;
void checkSession(RZHttpAgent& agent, ServerCall call, std::vector<int> goneStatuses,
                  ReplyReader read, SessionCallback done);
