#pragma once

#include <cstdint>
#include <vector>

#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

// Where the player enters, and unfinished fights are settled.
enum class ArenaHome { Arena, Event };

// The server counts fights that were given up or lost sight of, and tells what came of them.
struct Settlement {
    int stageId = 0;
    int points = 0;
    int tickets = 0;
    // Of challenges that the fights have fulfilled.
    std::vector<int64_t> rewardIds;
    std::vector<QuestResult::Bonus> gifts;
    // The fight doesn't count, because of maintenance.
    bool isInvalid = false;
    // False when there was nothing to settle.
    bool hasFight = false;

    static void settle(ArenaHome home, RZHttpAgent& agent, AsyncCallback done);
    // The last one that has settled anything. Whoever shows the player a part of it clears that.
    static Settlement& get(ArenaHome home);

    // The number of a fight that maintenance broke off, or another version of the game began: the
    // next settlement names it. 0 for none.
    static int64_t getBrokenOff(ArenaHome home);
    static void setBrokenOff(ArenaHome home, int64_t number);
};
