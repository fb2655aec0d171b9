#pragma once

#include "data/arena/ArenaDeck.h"
#include "data/arena/ArenaRules.h"

// What is added to figures of characters where crews of this kind fight.
ArenaRules getArenaRules(ArenaKind kind);

struct CrewPower {
    int plain = 0;
    int withRules = 0;

    CrewPower& operator+=(const CrewPower& other);
};

CrewPower getCrewPower(const ArenaDeck& deck, const ArenaRules& rules);
