#pragma once

#include "net/http/ServerCall.h"

// What the requests of the dockyard have in common.
namespace ShipReplies {

// Stores the ship, the parts and the money that a reply tells of; what it leaves out stays.
void take(yajl_val reply);

enum class PaymentTry {
    First,
    // One that was kept. The reply may have the figures of the day when it was paid for, so the
    // player is fetched, too.
    Again,
    // Shows nothing of faults, whatever the call says.
    AgainQuietly,
};

// The server carries a transaction out once, however often it is asked for. "forget" is called when
// it doesn't know it any more; after all other faults the same can be asked again.
void callPaying(RZHttpAgent& agent, ServerCall call, ReplyReader read, void (*forget)(),
                AsyncCallback done, PaymentTry which);

}  // namespace ShipReplies
