#pragma once

#include <functional>
#include <vector>

#include "data/shop/ExchangeStore.h"

struct Popup;

// From which event the player wants to see prizes, by the characters that stand for them. The
// second tap on one chooses it at once.
namespace ListPicker {

// "chosen" closes the popup.
Popup create(const std::vector<ExchangeStore::List>& lists, int64_t current,
             const std::function<void(int64_t list)>& chosen, int priority);

}  // namespace ListPicker
