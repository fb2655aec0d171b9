#pragma once

#include "sample/server/Player.h"

namespace sample {

// Draws characters for players: one or ten and a bonus, by steps, free once a day. The festival's
// draws wait in stocks.
class Gachas {
public:
    explicit Gachas(World& world);

    // Who comes next; everybody comes once before anybody comes again.
    static std::vector<int64_t> pick(Player& player, int64_t count);
    // How the show presents them.
    static Json appearances(const std::vector<int64_t>& characterIds);
};

}  // namespace sample
