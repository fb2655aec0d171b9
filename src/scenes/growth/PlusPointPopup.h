#pragma once

#include <functional>

#include "data/character/CharacterGrowth.h"
#include "ui/popup/Popup.h"

// Asks how many of the plus points that the player has in stock a character shall get.
struct PlusPointPopup {
    std::function<void(const PlusValues& added, int64_t cost)> chosen;
    std::function<void()> cancelled;
    std::function<void()> help;

    Popup create(const CharacterDataLite& base) const;
};
