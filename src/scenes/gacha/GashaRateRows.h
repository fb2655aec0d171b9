#pragma once

#include <functional>
#include <vector>

#include "data/gacha/GashaRates.h"

namespace engine {
class Node;
}

// A row of the list of chances. It is built when it comes into view: there is one for each
// character of the game.
struct GashaRateRow {
    static constexpr float WIDTH = 310;

    float height;
    std::function<engine::Node*()> build;

    static std::vector<GashaRateRow> createAll(const GashaRates& rates);
};
