#pragma once

#include <cstdint>

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// Rankings of all events, and how those that are over have ended for a player.
class Rankings {
public:
    explicit Rankings(World& world);

    // 0 for one who hasn't taken part, -1 out of range.
    static int64_t placeOf(Player& player);
};

}  // namespace sample
