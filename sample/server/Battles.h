#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;

// The two sides of a battle, as the game gets them when a quest starts.

// The crew by its characters, 0 for an empty place, with a helper at its captain's side, or
// without.
Json makeAllies(const Player& player, const std::vector<int64_t>& crew, const Player* helper);
// The quest's enemies, wave by wave.
Json makeEnemies(int64_t quest);

}  // namespace sample
