#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// The arena's seasons, which go on by themselves, and how players stand in them; their crews for
// it.
class Arena {
public:
    explicit Arena(World& world);

    static constexpr int64_t kPointsOfALoss = -5;

    // How a player stands, and what his fights are about.
    static Json& standing(Player& player);
    // Points may be lost; nobody has less than none.
    static void gain(Player& player, int64_t points, int64_t tickets);
    static Json currentStage(Player& player);
    static void beginDay(Player& player);
    static Json crew(Player& player, int64_t position);
    static void activate(Player& player, int64_t position);

    // The crews in which he stands, by position.
    static Json positionsOf(const Player& player, int64_t character);
};

}  // namespace sample
