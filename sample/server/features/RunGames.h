#pragma once

#include <cstdint>

namespace sample {

class Player;
class World;

// The run: what a player may still try today, which run is open, and his best.
class RunGames {
public:
    explicit RunGames(World& world);

    static int64_t bestScore(Player& player);
};

}  // namespace sample
