#pragma once

#include <functional>

#include "data/ship/ShipData.h"

class RZNormalScene;

// Asks by how many levels a ship shall be raised, and shows what that takes.
namespace ShipRaisePopup {

// The tag of the button.
constexpr int YES = 5;

void show(RZNormalScene& screen, const ShipData& ship, std::function<void(int levels)> chosen);

}  // namespace ShipRaisePopup
