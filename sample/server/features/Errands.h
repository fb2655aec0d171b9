#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// Missions that players do by the way. Each is paid once, when its number is reached.
class Errands {
public:
    explicit Errands(World& world);

    // The player has done something that errands of that type count. What it brings him is his, and
    // goes into the reply.
    static void count(Player& player, const std::string& type, Json& reply);
};

}  // namespace sample
