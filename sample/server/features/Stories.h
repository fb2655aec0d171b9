#pragma once

namespace sample {

class World;

// Which stories a player has read.
class Stories {
public:
    explicit Stories(World& world);
};

}  // namespace sample
