#pragma once

namespace sample {

class World;

// What players make of their characters: power-ups in three steps, evolutions, and what items do.
class Growth {
public:
    explicit Growth(World& world);
};

}  // namespace sample
