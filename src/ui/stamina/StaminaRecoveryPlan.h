#pragma once

#include <functional>
#include <limits>
#include <string>

#include "data/user/UserItems.h"
#include "ui/stamina/StaminaRecoveryPopupItem.h"

// One kind of stamina that meat recovers: its texts, how far it goes, and how the server is asked.
struct StaminaRecoveryPlan {
    // So much is missing when the player wants to begin something; 0 when he only wants to recover.
    static StaminaRecoveryPlan forQuests(int needed);
    // Trails have a stamina of their own, of which a day gives back only so much.
    static StaminaRecoveryPlan forTrail();
    // So do runs, by the event and its stage.
    static StaminaRecoveryPlan forRun();

    std::string title;
    std::string question;
    std::string name;
    std::string limitNotice;
    std::string shortageFormat;
    std::string recovered;

    std::function<int()> current;
    int needed = 0;
    // Stamina grows so far by itself.
    int maximum = 0;
    // Nothing raises stamina beyond this.
    int limit = 0;
    // Seconds until it is full by itself; empty when that isn't shown.
    std::function<int64_t()> timeUntilFull;

    static constexpr int NO_ALLOWANCE = std::numeric_limits<int>::max();
    // What can still be recovered today, of how much.
    int allowance = NO_ALLOWANCE;
    int allowanceOfDay = 0;
    // No piece may lead beyond limit and allowance, not even by a part of what it gives.
    bool isExact = false;
    bool hasWideDigits = false;

    std::function<StaminaRecoveryPopupItem::Portion(const MstLimitBreakItemModel&)> portionOf;
    std::function<void(RZHttpAgent&, const UserItems::Meal&, AsyncCallback)> eat;
};
