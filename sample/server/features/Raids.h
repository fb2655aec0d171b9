#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The alliances' raids: bosses that rise with each defeat, calls for help, and the boxes that the
// raids' tickets open.
class Raids {
public:
    explicit Raids(World& world);

    // ---- one of its quests, for whoever starts any quest ----
    // What has to be kept of it; null for a quest of another kind. Puts the boss's health into his
    // place among the enemies. Refused when somebody was faster.
    static Json begin(Player& player, const Request& request, Json& waves);
    static void pay(Player& player, const Json& fight);
    static void finish(Player& player, const Json& fight, Json& reply);
};

}  // namespace sample
