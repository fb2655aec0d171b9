#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The alliances of the world. A player is in one at most, and asks one at a time to take him in.
class Alliances {
public:
    explicit Alliances(World& world);

    // Of whom nobody asked.
    static int64_t found(Player& captain, const std::string& name, const std::string& description);
    static void addMember(World& world, int64_t alliance, Player& player);
    // 0 for none.
    static int64_t of(const Player& player);
    // Those of the player's own one, as he sees them.
    static Json membersFor(Player& player);
};

}  // namespace sample
