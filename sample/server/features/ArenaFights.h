#pragma once

#include <functional>

#include "sample/server/features/FightTeams.h"

namespace sample {

class World;

// The arena's fights against computers and rivals, and what all its kinds of fights have in common:
// one may be open of each, and counts once.
class ArenaFights {
public:
    explicit ArenaFights(World& world);

    // As the game's replies number them.
    enum Kind { COMPUTER = 1, RIVAL = 2, TRAIL = 3, GRAND_PARTY = 4, EVENT = 5 };

    struct Opening {
        FightTeam own;
        FightTeam other;
        std::string stageKey;
        Json stage;
        // What its end needs to know.
        Json about = Json::object();
    };
    // The open one, else a new one.
    static Json& open(Player& player, Kind kind, const std::function<Opening()>& begin);
    // Refused when there is none.
    static Json& find(Player& player, int64_t number);
    static void checkExistence(Player& player, const Request& request);
    // The first report counts; whoever sends it again gets the same answer.
    using Reward = std::function<void(Json& fight, Json& answer)>;
    static Json finish(Player& player, const Request& request, const Reward& reward);
    // Whether one of these kinds was open.
    static bool giveUp(Player& player, const std::vector<Kind>& kinds);

    static int64_t numberIn(const Request& request) {
        return request.number("user_zurovez_eraro_battle_id");
    }
};

}  // namespace sample
