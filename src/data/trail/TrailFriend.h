#pragma once

#include <string>
#include <vector>

#include "data/trail/TrailRun.h"

// A character of the trail as the run has made him.
struct TrailFriend {
    static std::vector<TrailFriend> loadAll(const TrailRun& run);

    int eventId = 0;  // names his pictures
    int characterId = 0;
    std::string name = {};
    std::string description = {};
    int level = 1;
    int experience = 0;  // within the level
    int span = 0;        // of the level; 0 without one
    TrailRun::Boosts boosts{};
    int food = 0;
    std::vector<TrailEffect> events = {};  // he has
    int64_t eventInForce = 0;              // 0 for none

    bool isAtBest() const { return span > 0 && experience >= span; }
};
