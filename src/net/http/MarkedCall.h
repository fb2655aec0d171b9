#pragma once

#include "net/http/LostTries.h"
#include "net/http/RefusableCall.h"

// For requests that change the player's things on the server: the tables that hold them count as
// dirty until the reply is stored, or the server has refused. If it never comes,
// StartSync::fetchMarked or the next start downloads them; also after a try that brought no answer,
// as the next one may not tell again what the first has given.
template <class... Models>
void callRefusableMarking(RZHttpAgent& agent, ServerCall call, RefusalReader readRefusal,
                          ReplyReader read, AsyncCallback done) {
    const auto end = [lost = LostTries()] {
        if (!lost.hasMore()) {
            (Models::endUpdate(), ...);
        }
    };
    const auto judge = call.judge;
    call.judge = [end, judge](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        if (error.isRefusal() || error.isClosure()) {
            end();
        }
        return judge ? judge(error) : ASYNC_RESULT_FAILURE;
    };
    const auto refuseAndEnd = [readRefusal = std::move(readRefusal), end](const JsonTree& reply) {
        auto refusal = readRefusal ? readRefusal(reply) : std::nullopt;
        if (refusal) {
            end();
        }
        return refusal;
    };
    const auto readAndEnd = [read = std::move(read), end](const JsonTree& reply) {
        const ASYNC_RESULT result = read(reply);
        if (result == ASYNC_RESULT_SUCCESS) {
            end();
        }
        return result;
    };
    (Models::beginUpdate(), ...);
    callRefusable(agent, call, refuseAndEnd, readAndEnd, std::move(done));
}

template <class... Models>
void callServerMarking(RZHttpAgent& agent, ServerCall call, ReplyReader read, AsyncCallback done) {
    callRefusableMarking<Models...>(agent, std::move(call), {}, std::move(read), std::move(done));
}
