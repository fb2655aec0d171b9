#pragma once

namespace sample {

class World;

// Sells jewels and packs for money, as much as the player's age allows.
class Shop {
public:
    explicit Shop(World& world);
};

}  // namespace sample
