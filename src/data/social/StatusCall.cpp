/*
 * Sends a call and turns a reply whose status isn't "ok" into a refusal with a message. The
 * shorter form reads "error_message" and hands over to the longer one.
 */
#include "data/social/StatusCall.h"

#include "framework/json/ServerObject.h"
#include "text/common.h"

void callWithStatus(RZHttpAgent& agent, const ServerCall& call, ReplyReader read,
                    AsyncCallback done) {
    const auto readMessage = [](const JsonTree& reply) {
        return ServerObject(reply).text("error_message");
    };
    callWithStatus(agent, call, readMessage, std::move(read), std::move(done));
}

void callWithStatus(RZHttpAgent& agent, const ServerCall& call, MessageReader readMessage,
                    ReplyReader read, AsyncCallback done) {
    const auto readRefusal = [readMessage = std::move(readMessage)](const JsonTree& reply) {
        // No value means that nothing was refused; readMessage runs only for a refusal.
        return ServerObject(reply).text("status", "ok") == "ok"
                   ? std::nullopt
                   : std::optional(Refusal{rzresource::common::ERROR_STR, readMessage(reply)});
    };
    callRefusable(agent, call, readRefusal, std::move(read), std::move(done));
}
