#pragma once

#include <functional>

class RZNormalScene;

// Keeps all touches and the back key from the screen while something plays there. What it returns
// takes the shield away and goes on.
std::function<void()> shieldUntil(RZNormalScene& screen, std::function<void()> then);
