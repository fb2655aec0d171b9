#pragma once

#include "net/http/RefusableCall.h"

// For requests whose reply has a "status": anything but "ok" is a refusal, whose message the player
// sees. Without a status it went well.
void callWithStatus(RZHttpAgent& agent, const ServerCall& call, ReplyReader read,
                    AsyncCallback done);

// The same where the message stands elsewhere in the reply.
using MessageReader = std::function<std::string(const JsonTree& reply)>;
void callWithStatus(RZHttpAgent& agent, const ServerCall& call, MessageReader readMessage,
                    ReplyReader read, AsyncCallback done);
