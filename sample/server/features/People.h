#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// Those who live in the world besides the phones' players, and how players see each other.
class People {
public:
    explicit People(World& world);
};

// A player as others see him, with his captain.
Json cardOf(const Player& player);
bool isFriend(const Player& player, const Player& other);

}  // namespace sample
