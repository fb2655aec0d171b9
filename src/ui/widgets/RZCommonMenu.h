#pragma once

#include <cstdint>

#include "engine/Layer.h"

// The frame that a screen adds: the header bar above and the footer bar with its menus below.
class RZCommonMenu : public engine::Layer {
public:
    // Keeps the footer from acting on the tap that a button of the screen has just taken.
    static void setTouchLockTime();
    static bool isLockTime();

private:
    static int64_t s_touchLockTime;
};
