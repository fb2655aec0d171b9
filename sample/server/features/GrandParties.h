#pragma once

#include <cstdint>

namespace sample {

class Player;
class World;

// The grand party: matches of up to three fights between the parties of two players.
class GrandParties {
public:
    explicit GrandParties(World& world);

    static int64_t usedToday(Player& player);
};

}  // namespace sample
