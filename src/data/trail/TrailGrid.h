#pragma once

#include <string>
#include <vector>

#include "data/arena/ArenaOpponents.h"

struct TrailReward {
    std::string type;
    int64_t id = -1;
    int quantity = -1;
};

// A place on the map of a trail: what the server tells of it, and what the master data have for it.
struct TrailGrid {
    enum Kind { Start, Treasure, Food, Quest, Arena, Character, Bonus };
    enum Result { None = -1, Won = 1, Lost = 2 };

    int number = 1;
    Kind kind = Start;
    int64_t id = 1;
    int column = 1;
    int row = 1;
    int distance = 0;  // to the goal

    bool isArrived = true;
    bool isFinished = true;
    // The fight was reported, and what it gives is here.
    bool isReported = false;
    int result = None;
    std::vector<int> levels = {};
    int chosenLevel = -1;  // one of them
    std::vector<TrailReward> rewards = {};
    std::vector<int> rewardIndices = {};
    ArenaOpponents::Computer opponent = {};

    // ---- of its row ----
    int rarity = 1;       // of what lies there
    int characterId = 0;  // who stands there
    int questId = 0;
    int areaId = 0;
    std::string questName = {};
    std::string difficultiesJson = {};
    int shownLevel = 1;

    bool isGoal() const { return kind != Start && distance == 0; }
    bool isFight() const { return kind == Quest || kind == Arena; }
    // A fight of the arena that was lost gives nothing; no other sign tells of it.
    bool isLost() const {
        return (kind == Quest && result == Lost) || (kind == Arena && rewards.empty());
    }
};
