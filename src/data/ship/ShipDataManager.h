#pragma once

#include <cstdint>

// The player's ships.
class ShipDataManager {
public:
    // The second of the game's two main ships, which also sails in the loading animations.
    static bool hasSolwynShip();
    // The player's id of the first main ship, which he has from the start; 0 without any ship.
    static uint64_t getBrightsailUniqueId();
    // Which ship it is; 0 for one that the player doesn't have.
    static int getShipId(uint64_t uniqueId);
};
