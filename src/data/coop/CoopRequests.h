#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/coop/CoopLobby.h"
#include "net/http/ServerCall.h"

// What the game server is asked about rooms for two.
namespace CoopRequests {

using Entries = std::vector<CoopRoomEntry>;

// The open rooms of that quest, or those of friends and of the alliance.
void fetchRooms(std::optional<int64_t> questId, RZHttpAgent& agent,
                std::function<void(RZHttpAgent&, ASYNC_RESULT, Entries)> done);

// ---- getting in: nothing but success brings a room ----
using Entered = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<CoopRoom>)>;
void make(int64_t questId, int publishScope, std::vector<int64_t> purposes, RZHttpAgent& agent,
          Entered done);
void join(uint64_t roomId, RZHttpAgent& agent, Entered done);
void joinByPasscode(const std::string& passcode, RZHttpAgent& agent, Entered done);

// ---- in the lobby: one try, which shows the player nothing. The reason is the server's, for a
// refusal ----
using Answered =
    std::function<void(CoopLobby::Answer, const JsonTree& reply, const std::string& reason)>;
void ask(CoopLobby::Call call, uint64_t roomId, int deckPosition, RZHttpAgent& agent,
         Answered done);

}  // namespace CoopRequests
