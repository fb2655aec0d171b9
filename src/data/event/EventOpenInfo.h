#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/character/CharacterDataLite.h"

// The sorts of old events that can be opened again, which differ in their price.
enum EVENT_OPEN_TYPE {
    EVENT_OPEN_NONE = 0,
    EVENT_OPEN_CLASH_HARD = 1,
    EVENT_OPEN_CLASH_NORMAL = 2,
    EVENT_OPEN_CLASH_EASY = 3,
    EVENT_OPEN_COLOSSEUM_CHAOS = 4,
    EVENT_OPEN_COLOSSEUM_UNDERGROUND = 5,
    EVENT_OPEN_COLOSSEUM_EXHIBITION = 6,
    EVENT_OPEN_ADVENTURE = 7,
    EVENT_OPEN_ADVENTURE_COLOSSEUM = 8,
};

// An old event, or a boss of the colosseum, that the player may open again for a time.
struct EventOpenInfo {
    EVENT_OPEN_TYPE type = EVENT_OPEN_NONE;
    int areaId = 0;
    int64_t targetId = 0;                                // the event, or the boss
    int64_t openStart = 0;                               // not before
    std::shared_ptr<const CharacterDataLite> character;  // whose face it shows

    bool isColosseumType() const {
        return type >= EVENT_OPEN_COLOSSEUM_CHAOS && type <= EVENT_OPEN_COLOSSEUM_EXHIBITION;
    }
};

// As the master data name them; empty for none.
const char* getCategoryString(EVENT_OPEN_TYPE type);
EVENT_OPEN_TYPE getEventOpenType(std::string_view category);
