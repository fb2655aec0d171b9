#pragma once

#include <functional>

#include "data/ship/ShipModification.h"

namespace engine {
class Node;
}

// The dialogs in which a ship is modified, for the screen to show.
namespace ShipModPopups {

struct Menu {
    const ShipData& ship;
    bool isFree = false;
    std::function<void()> modify;
    std::function<void()> back;
};
// What the ship has gained so far, and what another modification takes.
engine::Node* createMenu(const Menu& menu);
// The same over the results of one, which appear one by one; "shown" is called after the last.
engine::Node* createResults(const Menu& menu, const ShipModification& modification,
                            std::function<void(int result)> choose, std::function<void()> shown);
// The ship with a result and without it.
engine::Node* createChoice(const ShipData& ship, const ShipModification::Result& result,
                           std::function<void()> yes, std::function<void()> back);

}  // namespace ShipModPopups
