#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "data/growth/LimitBreakBoard.h"

class RZNormalScene;

// The popups over a board of limit breaks. What leads to the guide to materials gets the item's id,
// or 0 for coins.
namespace LimitBreakPopups {

using Character = std::shared_ptr<const CharacterDataDetail>;
using Guide = std::function<void(int64_t item)>;

// What cells cost and bring.
struct Cells {
    LimitBreakBoard::Price price;
    LimitBreakMapCellAcquirement gain;
};
void explain(RZNormalScene& screen, const Character& character, const Cells& cells,
             const std::string& title);
void confirm(RZNormalScene& screen, const Character& character, const Cells& cells,
             std::function<void()> yes);
void showShortage(RZNormalScene& screen, const Character& character, const Cells& cells,
                  Guide guide);

// How much the player drinks of what raises proficiency.
using Drinks = std::map<int64_t, int>;
void askForProficiency(RZNormalScene& screen, const Character& character,
                       std::function<void(const Drinks& drinks)> yes, std::function<void()> guide);

// An arena limit break that is done already is only shown.
void askForArena(RZNormalScene& screen, const Character& character, std::function<void()> yes);

}  // namespace LimitBreakPopups
