#pragma once

#include <cstdint>

// How the player comes to a world map.
struct SeaArrival {
    // He has sailed there: from which map, and 1 forward or -1 back.
    int fromMap = 0;
    int direction = 0;
    // Back from a voyage's quest, whose missions open again.
    int areaId = 0;
    int questId = 0;
    int level = 0;  // that he has fought for
    // What is in season stays so while he sails on; 0 for now.
    int64_t openedAt = 0;
};
