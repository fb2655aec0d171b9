#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The board-game event: leagues, areas, and expeditions that sail by themselves.
class Boards {
public:
    explicit Boards(World& world);

    // Whether an event is open to the player.
    static bool isOpenTo(const Player& player);
    // His place in it, as the game gets it.
    static Json state(Player& player);
    // Adds points, and answers what the goals give that he reaches by it.
    static Json gainPoints(Player& player, int64_t points);
};

}  // namespace sample
