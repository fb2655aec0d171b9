#pragma once

#include <cstdint>
#include <vector>

#include "data/arena/FighterLog.h"

// One of those who fought, as the server is told of him.
struct FighterReport {
    int characterId = 0;
    int health = 0;
    int attack = 0;
    int restoration = 0;
    int armour = 0;
    int speed = 0;
    int skillInterval = 0;
    FighterLog log;
};

// How a fight of the arena ended, for the report to the server and the screens after it.
struct FightResult {
    struct Side {
        std::vector<int> fallenCharacterIds;
        std::vector<FighterReport> fighters;
        // In a grand party.
        FighterReport captain;
    };

    int64_t battleId = 0;
    bool isWon = false;
    Side own;
    Side other;
    // For the arena event: harm that the enemies took, health that the player's team has left, and
    // the seconds left when it was decided.
    int64_t damage = 0;
    int64_t healthLeft = 0;
    int secondsLeft = 0;
};
