/*
 * Fills what is missing from the smallest portion upwards, then goes back from the largest and
 * takes off a use where the surplus allows it.
 */
#include "ui/stamina/StaminaMeal.h"

#include <algorithm>
#include <numeric>

std::vector<int> chooseStaminaMeal(const std::vector<StaminaDish>& dishes, int missing) {
    std::vector<int> uses(dishes.size());
    std::vector<size_t> order(dishes.size());
    std::iota(order.begin(), order.end(), size_t{0});
    std::ranges::stable_sort(order, {}, [&](size_t i) { return dishes[i].staminaPerUse; });

    size_t filled = 0;
    for (; filled < order.size() && missing > 0; ++filled) {
        const auto& [stamina, maxUses] = dishes[order[filled]];
        if (stamina > 0) {
            // Rounded up: 70 missing, with portions of 10 (three at most) and 50 (one), takes 3
            // and 1, which is 10 too much.
            uses[order[filled]] = std::min(maxUses, (missing + stamina - 1) / stamina);
            missing -= uses[order[filled]] * stamina;
        }
    }
    // A larger one may have made smaller ones needless.
    while (filled-- > 0 && missing < 0) {
        // In that example 50 is more than the surplus of 10 and stays, while one 10 is taken back.
        const int stamina = dishes[order[filled]].staminaPerUse;
        if (uses[order[filled]] > 0 && stamina <= -missing) {
            --uses[order[filled]];
            missing += stamina;
        }
    }
    return uses;
}
