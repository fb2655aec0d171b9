#pragma once

#include "sample/server/Player.h"

namespace sample {

// Gives what shop and exchanges sell, by the names that the game has for it. Answers the player's
// new character, or null.
Json givePrize(Player& player, std::string type, int64_t id, int64_t quantity,
               const Json& plus = Json::object());

}  // namespace sample
