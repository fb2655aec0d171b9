#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// Voyages over the boards that sample/server/boards.json describes. A player's
// notes["board wheel"] are the numbers that the wheel shows next; a board of his own can stand in
// his notes["board map"].
class BoardVoyages {
public:
    explicit BoardVoyages(World& world);

    // How often he has been round, by area.
    static Json laps(const Player& player);
    // What a won battle of the board brings, as a member of the quest's result.
    static void addResult(Player& player, int64_t quest, Json& reply);
};

// Gives something, and tells it as the board does: under that name, unless it has one of its own.
Json giveOnBoard(Player& player, const std::string& type, int64_t id, int64_t quantity,
                 const char* name);

}  // namespace sample
