#pragma once

#include <optional>

#include "data/errand/ErrandBook.h"
#include "ui/scene/WaysOut.h"

// Where an errand can be done: its "challenge" leads there.
struct ErrandTarget {
    std::optional<WayOut> way;  // without one, home
    MapGoal goal;
    ScreenEntries::CREATE_FROM homeFor = ScreenEntries::CREATE_FROM_SCREEN;
    bool isOpen = false;

    static ErrandTarget of(const Errand& errand);
    // False when the screen stays.
    bool leave(RZSceneBase& scene) const;
};
