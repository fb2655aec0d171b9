#pragma once

#include "sample/server/features/ArenaFights.h"

namespace sample {

// The alliances' event in the arena, where everybody fights one boss for a score.
class ArenaEvents {
public:
    explicit ArenaEvents(World& world);

    static int64_t usedToday(Player& player);
    // 0 for who hasn't fought yet.
    static int64_t bestScore(Player& player);
    static ArenaFights::Opening open(Player& player, const Json& crew);
    static void reward(Player& player, const Request& request, Json& answer);
};

}  // namespace sample
