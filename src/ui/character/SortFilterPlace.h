#pragma once

#include <array>
#include <optional>
#include <set>
#include <utility>

// How the popup for order and filters was left, for a list that opens it again.
struct SortFilterPlace {
    std::optional<int> tab;
    std::array<float, 2> fromTop{};  // of each tab
    // Menus of skills, by category; 0 for the category itself.
    std::set<std::pair<int, int>> unfolded;
};
