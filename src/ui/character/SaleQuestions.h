#pragma once

#include <optional>
#include <span>
#include <string>

#include "data/character/CharacterSale.h"
#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// What the player is asked before he gives characters away, with their pictures.
namespace SaleQuestions {

using Entries = std::span<const CharacterSelection::Entry>;

// Null when nobody valuable is among them. They are sold, or traded for points.
RZPopupWindow* createWarning(Entries entries, const TapAction& yes, const TapAction& no,
                             int priority, bool isTrade = false);
// With what they bring; "points" are those of a trade.
RZPopupWindow* createConfirmation(Entries entries, const TapAction& yes, const TapAction& no,
                                  int priority, std::optional<int64_t> points = {});

}  // namespace SaleQuestions
