#pragma once

#include "sample/server/Request.h"

namespace sample {

class World;

// Rankings of all events, and how those that are over have ended for a player.
class Rankings {
public:
    explicit Rankings(World& world);
};

}  // namespace sample
