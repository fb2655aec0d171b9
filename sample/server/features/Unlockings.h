#pragma once

namespace sample {

class World;

// Which parts of the game a player has opened.
class Unlockings {
public:
    explicit Unlockings(World& world);
};

}  // namespace sample
