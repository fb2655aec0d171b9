#pragma once

namespace sample {

class World;

// The festival's gacha: what is drawn for its stones waits in stocks, which the player receives.
class Festival {
public:
    explicit Festival(World& world);
};

}  // namespace sample
