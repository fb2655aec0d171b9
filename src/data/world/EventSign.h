#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The time that an event on a sign has left.
struct LimitTimeAttention {
    std::string fileName;
    int64_t startTime = -1;
    int64_t finishTime = -1;

    // Hours and minutes, as "07:05"; empty before it starts.
    std::string getLimitTime() const;
};

// A signboard on the world map for events that run or begin within a day.
struct EventSign {
    int signId = -1;
    int areaId = -1;
    std::string fileName;
    std::vector<LimitTimeAttention> limitTimeAttentions;
    bool hasNew = false;  // there are quests that the player never tried

    static std::vector<EventSign> getEventSignList();
};
