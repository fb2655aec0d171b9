#pragma once

#include <optional>
#include <span>
#include <string>

#include "data/character/CharacterSale.h"
#include "ui/popup/Popup.h"

// What the player is asked before he gives characters away, with their pictures.
namespace SaleQuestions {

using Entries = std::span<const CharacterSelection::Entry>;

// None when nobody valuable is among them. They are sold, or traded for points.
std::optional<Popup> createWarning(Entries entries, std::function<void()> yes,
                                   bool isTrade = false);
// With what they bring; "points" are those of a trade.
Popup createConfirmation(Entries entries, std::function<void()> yes,
                         std::optional<int64_t> points = {});

}  // namespace SaleQuestions
