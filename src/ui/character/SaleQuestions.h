#pragma once

#include <span>
#include <string>

#include "data/character/CharacterSale.h"
#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// What the player is asked before he gives characters away, with their pictures.
namespace SaleQuestions {

using Entries = std::span<const CharacterSelection::Entry>;

// Null when nobody valuable is among them.
RZPopupWindow* createWarning(Entries entries, const TapAction& yes, const TapAction& no,
                             int priority);
// With what they bring.
RZPopupWindow* createConfirmation(Entries entries, const TapAction& yes, const TapAction& no,
                                  int priority);

}  // namespace SaleQuestions
