#pragma once

#include <cstdint>

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The event of quests for two, what its players have done there, and what their characters can do
// for both.
class CoopAdventures {
public:
    explicit CoopAdventures(World& world);

    // Refused once it is over.
    static void checkPeriod();
    // Of those that the player has cleared; 0 for none.
    static int64_t furthestQuest(const Player& player);
    // What two have won together, or null.
    static Json reward(Player& player, int64_t quest, const std::vector<int64_t>& crew);
};

}  // namespace sample
