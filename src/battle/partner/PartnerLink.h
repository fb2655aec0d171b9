#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/partner/RoomPost.h"
#include "framework/json/JsonTree.h"

namespace Quest {

// What carries a battle for two: a room of the realtime database passes on what happens, the game
// server keeps the turns.
class PartnerLink {
public:
    // Gone: the server knows the room no longer, since a player has left.
    enum class End { Done, Gone, Failed };
    using Answer = std::function<void(End end, const JsonTree& reply)>;

    virtual ~PartnerLink() = default;

    // Whether the room can be read and written.
    virtual bool isOpen() const = 0;
    virtual void post(const RoomPost& post) = 0;
    // What has come since the last call, in its order; also what this player has posted.
    virtual std::vector<RoomPost> takePosts() = 0;

    // Each is answered once. After many failures the player is asked whether to go on. A turn is
    // never sent twice by that: the partner may have played on since.
    virtual void sendTurn(const std::string& turn, bool asksPlayer, Answer answer) = 0;
    // Without a digest all is sent, else only what is newer.
    virtual void fetchTurn(bool isResume, const std::string& digest, bool asksPlayer,
                           Answer answer) = 0;
};

}  // namespace Quest
