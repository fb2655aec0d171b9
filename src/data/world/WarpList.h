#pragma once

#include <string>
#include <vector>

#include "db/models/master/world/WorldMapMode.h"

// The islands that the compass leads to at once, under their headings.
enum class WarpMark { None, Count, Challenge, Complete, Points };

struct WarpCell {
    int areaId = 0;
    int mapTypeId = 0;
    int island = 0;  // its place on that map
    std::string picture;
    bool isOpen = false;
    // Quests of the story, or points of a voyage.
    int cleared = 0;
    int total = 0;
    WarpMark mark = WarpMark::None;
    std::string bonusSign;  // empty without a bonus
    int64_t bonusEnd = 0;   // 0 for none
};

struct WarpTitle {
    std::string picture;
    std::vector<WarpCell> cells;

    // As its first island is.
    bool isOpen() const { return cells.front().isOpen; }
};

// Only what is in season.
std::vector<WarpTitle> loadWarpList(WorldMap::WorldMapMode mode, int64_t now);
