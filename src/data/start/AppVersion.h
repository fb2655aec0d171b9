#pragma once

#include <string>

#include "net/http/ServerCall.h"

// What the server thinks of this version of the application.
struct AppVersion {
    bool needsUpdate = false;  // it may not play any more
    std::string message;       // what the operators say about that
    bool isInReview = false;   // the store looks at it, on a server of its own

    static void fetch(RZHttpAgent& agent, AsyncCallback done);
    // As fetched last.
    static const AppVersion& get();
};
