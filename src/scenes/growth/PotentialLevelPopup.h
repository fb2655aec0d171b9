#pragma once

#include <functional>
#include <map>

#include "data/growth/GrowthChecks.h"

class RZPopupWindow;

// Asks which potential skills shall grow.
struct PotentialLevelPopup {
    // The new levels by the skills' ids; 0 for one that stays.
    std::function<void(const std::map<int, int>& levels)> chosen;
    std::function<void()> cancelled;

    RZPopupWindow* create(const PotentialLevels& levels, int priority) const;
};
