#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The trail event: a map for each run, where the crew stands on it, and what each grid has given.
class Trails {
public:
    explicit Trails(World& world);

    // The battle of the grid where the crew stands. Until it is won it counts as lost.
    static void begin(Player& player, int64_t quest);
    // Answers what the boss gives besides, or null.
    static Json win(Player& player, int64_t quest);
};

}  // namespace sample
