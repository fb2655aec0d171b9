#pragma once

#include <cstdint>
#include <string>

#include "framework/json/JsonTree.h"

// A rank that alliances reach in their arena event, by their place or by how many are behind them.
struct EventRank {
    std::string name;  // "S", "A" and so on have tiers; others stand alone
    int tier = 0;
    // Without a place, 0.
    int firstPlace = 0;
    int lastPlace = 0;
    std::string topPercentage;

    static EventRank load(int64_t eventId, int64_t rankId);
    bool hasTiers() const;
    // "S1".
    std::string getText() const;
    // What an alliance has to do for it; nothing for ranks that stand alone.
    std::string getCondition() const;
};

// How the player and his alliance stand in the event.
struct EventStanding {
    // 0 for who hasn't taken part, OUT_OF_RANGE for who is too far behind.
    static constexpr int OUT_OF_RANGE = -1;

    int place = 0;
    std::string percentage;
    int alliancePlace = 0;
    std::string alliancePercentage;
    EventRank allianceRank;

    static EventStanding read(yajl_val reply, int64_t eventId);
    static std::string describe(int place);
};
