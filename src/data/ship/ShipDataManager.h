#pragma once

// The player's ships.
class ShipDataManager {
public:
    // The second of the game's two main ships, which also sails in the loading animations.
    static bool hasSolwynShip();
};
