#pragma once

#include "data/user/HeldBack.h"
#include "net/http/ServerCall.h"
#include "scenes/raid/BoxState.h"

// What the boxes' screen asks the game server.
namespace BoxRequests {

using StateCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const BoxState&)>;
void fetch(const MstVinclaGashaModel& gacha, RZHttpAgent& agent, StateCallback done);

// What one tap has brought. The player has it already.
struct Draw {
    std::vector<BoxState::Content> prizes;  // without what the master data lack
    std::vector<int64_t> ids;               // of all
    // Of the player's new characters, those that the box praises.
    std::vector<uint64_t> newCharacters;
    bool hasPlusPoints = false;
    HeldBack::Figures gains;  // coins and jewels
};
using DrawCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const Draw&)>;
void draw(const BoxState& state, int count, RZHttpAgent& agent, DrawCallback done);

// Goes on to the next box.
void reset(const BoxState& state, RZHttpAgent& agent, AsyncCallback done);

}  // namespace BoxRequests
