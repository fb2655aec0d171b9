#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/quest/QuestInfo.h"

// Something that stands on an area's map, for ever or while an event runs.
struct AreaMapObjectInfo {
    std::string fileName;
    int x = 0;
    int y = 0;
    int eventId = 0;      // 0 for what is always there
    int64_t endTime = 0;  // below 1 for no end

    bool isVisible() const;

    // "quests" are those that the player sees there.
    static std::vector<AreaMapObjectInfo> getAreaMapObjectList(
        int areaId, const std::vector<QuestInfo>& quests);
};
