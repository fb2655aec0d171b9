#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/character/CharacterSelection.h"

class ScreenPopups;

// What the player is asked before he gives characters away, with their pictures.
namespace SaleQuestions {

using Entries = std::vector<CharacterSelection::Entry>;

// One question after the other; a "no" ends it. They are sold, or traded for points.
void ask(ScreenPopups& popups, const Entries& entries, std::optional<int64_t> points,
         std::function<void()> yes);

}  // namespace SaleQuestions
