#pragma once

#include "framework/core/Log.h"

// The medals for gachas, which expire.
class LimitedGashaMedalDataManager {
public:
    // Whether some of the player's medals expire soon.
    static bool hasNearingExpirationLimitedGashaMedal() {
        notBuilt("medals for gachas");
        return false;
    }
};
