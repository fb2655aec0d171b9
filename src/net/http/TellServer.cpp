/*
 * Sends a call whose reply may be empty and is ignored.
 */
#include "net/http/TellServer.h"

void tellServer(RZHttpAgent& agent, ServerCall call, AsyncCallback done) {
    call.needsReply = false;
    callServer(
        agent, call, [](yajl_val) {}, std::move(done));
}
