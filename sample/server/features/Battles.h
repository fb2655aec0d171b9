#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;

// The two sides of a battle, as the game gets them when a quest starts.

// The crew at that position, 0 for none, with a helper at its captain's side, or without.
Json makeAllies(const Player& player, int64_t deckPosition, const Player* helper);
// One of the crews for two.
Json makeAlliesForTwo(const Player& player, int64_t deckPosition);
// The crew that a quest lends, with its helper as the last; empty for any other quest.
Json makeLentAllies(int64_t quest);
// The quest's enemies, wave by wave.
Json makeEnemies(int64_t quest);

}  // namespace sample
