#pragma once

#include <functional>
#include <optional>

#include "data/coop/CoopRequests.h"

namespace engine {
class Node;
}

// The way into a room for two, whether the player makes it, picks it or knows its passcode.
namespace CoopEntrance {

using Request = std::function<void(RZHttpAgent&, CoopRequests::Entered)>;
// Without a room, "result" says why. "isSignedIn" is false when the server was never asked.
using Done =
    std::function<void(ASYNC_RESULT result, bool isSignedIn, std::optional<CoopRoom> room)>;

// From the answer on, the others in the room are told when this phone loses its connection.
void enter(engine::Node& asker, const Request& request, const Done& done);
// Leaves the room again, for a player who hasn't got as far as the lobby.
void leave(engine::Node& asker, uint64_t roomId, const std::function<void()>& done);

}  // namespace CoopEntrance
