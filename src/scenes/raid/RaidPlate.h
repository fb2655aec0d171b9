#pragma once

#include <functional>

#include "engine/Geometry.h"
#include "scenes/raid/RaidRules.h"

namespace engine {
class Node;
}

struct RaidPlateTaps {
    std::function<void(const RaidEntry&)> showInformation;
    std::function<void(const RaidEntry&)> pressTurbo;
};

// What the strip shows of a quest or a boss: its icon, and the plate above it. Without taps the
// plate has no buttons.
engine::Node* createRaidIcon(const RaidEntry& entry);
engine::Node* createRaidPlate(const RaidEntry& entry, const RaidState& state,
                              const RaidPlateTaps* taps);
// Where such a plate stands in the strip, which is lower than on the maps.
engine::Point raidPlatePlace();
inline constexpr float RAID_STRIP_LOWER = 20;
