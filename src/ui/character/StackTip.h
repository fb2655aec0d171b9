#pragma once

#include <functional>

class RZNormalScene;

// Explains stacks of characters once, to a player who has one; then the screen goes on.
void explainStacks(
    RZNormalScene& screen, const std::function<void()>& then = [] {});
