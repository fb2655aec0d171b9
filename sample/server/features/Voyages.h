#pragma once

#include "sample/server/Player.h"

namespace sample {

// Missions of a voyage's quest, all of which count as met.
struct Voyages {
    // Notes the level in the quest's record, gives what is new, and answers the reply's "voyage".
    // Null for a quest without levels.
    static Json clear(Player& player, int64_t quest, int64_t level, Json& record);
};

}  // namespace sample
