#pragma once

#include <functional>

#include "data/character/CharacterFilter.h"

class RZPopupWindow;

// Lets the player choose by attribute, type and style whom a list shows. Bright buttons are chosen.
namespace CharacterFilterPopup {

// "done" gets the condition with the choice taken over.
RZPopupWindow* create(const SortFilterCondition& condition, int priority,
                      std::function<void(const SortFilterCondition&)> done);
// Whether the choice leaves anybody out.
bool isFiltering(const SortFilterCondition& condition);

}  // namespace CharacterFilterPopup
