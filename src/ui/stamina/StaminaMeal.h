#pragma once

#include <vector>

// How often each kind of meat is eaten.
struct StaminaDish {
    int staminaPerUse = 0;
    int maxUses = 0;
};

// As little as covers what is missing, the small ones first; all there is when that isn't enough.
std::vector<int> chooseStaminaMeal(const std::vector<StaminaDish>& dishes, int missing);
