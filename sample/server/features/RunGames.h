#pragma once

namespace sample {

class World;

// The run: what a player may still try today, which run is open, and his best.
class RunGames {
public:
    explicit RunGames(World& world);
};

}  // namespace sample
