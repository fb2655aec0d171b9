#pragma once

#include <cstdint>
#include <vector>

#include "db/models/master/shop/MstGashaModel.h"

// What the gachas offer the player just now, which the footer's button tells.
enum class GashaOffer {
    None,
    FreeDraw,
    Discount,
    Tutee,     // for whoever has just finished the tutorial
    Comeback,  // for whoever was away for long
};

// Of the gachas that the player may draw from, in their order. Offers to him alone come first.
GashaOffer findGashaOffer(const std::vector<MstGashaModel>& gashas, int64_t now);
// Whether one of them is a festival's.
bool hasFestivalGasha(const std::vector<MstGashaModel>& gashas);
