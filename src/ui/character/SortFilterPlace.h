#pragma once

#include <array>
#include <set>
#include <utility>

// How the popup for order and filters was left, for a list that opens it again.
struct SortFilterPlace {
    int tab = 0;                     // 0 for the orders, 1 for the filters
    std::array<float, 2> fromTop{};  // of each tab
    // Menus of skills, by category; 0 for the category itself.
    std::set<std::pair<int, int>> unfolded;
};
