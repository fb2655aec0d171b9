#pragma once

#include <cstdint>
#include <string>

#include "data/event/AllianceRank.h"
#include "framework/json/JsonTree.h"

// How the player and his alliance stand in the event.
struct EventStanding {
    // 0 for who hasn't taken part, OUT_OF_RANGE for who is too far behind.
    static constexpr int OUT_OF_RANGE = -1;

    int place = 0;
    std::string percentage;
    int alliancePlace = 0;
    std::string alliancePercentage;
    AllianceRank allianceRank;

    static EventStanding read(yajl_val reply, int64_t eventId);
    static std::string describe(int place);
};
