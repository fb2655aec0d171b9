#pragma once

#include <cstdint>
#include <string>

// A rank that alliances reach in a raid or in their arena event, by their place or by how many are
// behind them.
struct AllianceRank {
    enum class Event { Raid, Arena };

    int64_t id = 0;
    std::string name;  // "S", "A" and so on have tiers; others stand alone
    int tier = 0;
    // Without a place, 0.
    int firstPlace = 0;
    int lastPlace = 0;
    std::string topPercentage;

    // Who only wants its name and emblem names no event.
    static AllianceRank load(Event kind, int64_t rankId, int64_t eventId = 0);

    // 0 for "S" to 5 for "E".
    static constexpr int NO_CLASS = 6;
    int getClass() const;
    // Only the highest one does; the others go by a percentage.
    bool goesByPlaces() const;
    // "S1".
    std::string getText() const;
    // What an alliance has to do for it; nothing for ranks that stand alone.
    std::string getCondition() const;
};
