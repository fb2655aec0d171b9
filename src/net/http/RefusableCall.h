#pragma once

#include <functional>
#include <optional>
#include <string>

#include "net/http/ServerCall.h"

// What the server says in a reply that refuses something.
struct Refusal {
    std::string title;
    std::string message;
};
using RefusalReader = std::function<std::optional<Refusal>(const JsonTree& reply)>;

// As callServer. A refusal is shown to the player; then the call has failed.
void callRefusable(RZHttpAgent& agent, const ServerCall& call, RefusalReader readRefusal,
                   ReplyReader read, AsyncCallback done);
