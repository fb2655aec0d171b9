#pragma once

#include "data/arena/ArenaRules.h"
#include "data/deck/ArenaDeck.h"

// What is added to figures of characters where crews of this kind fight: nothing on a trail.
ArenaRules getArenaRules(ArenaKind kind, bool isOnTrail = false);

struct CrewPower {
    int plain = 0;
    int withRules = 0;

    CrewPower& operator+=(const CrewPower& other);
};

CrewPower getCrewPower(const ArenaDeck& deck, const ArenaRules& rules);
