#pragma once

#include <functional>
#include <map>

#include "data/growth/GrowthChecks.h"
#include "ui/popup/Popup.h"

// Asks which potential skills shall grow. The new levels come by the skills' ids; 0 for one that
// stays.
Popup createPotentialLevelPopup(const PotentialLevels& levels,
                                std::function<void(const std::map<int, int>& levels)> chosen);
