#pragma once

#include <functional>

class RZCommonMenu;
class RZSceneBase;

// Lets the player recover stamina over a screen: by meat, or by a jewel if he prefers that.
namespace StaminaOffer {

struct Outcomes {
    std::function<void()> recovered;
    std::function<void()> cancelled;
};
// "needed" is what a quest costs, or 0 when he only wants to recover.
void show(RZSceneBase& screen, RZCommonMenu& menu, int needed, const Outcomes& outcomes);

}  // namespace StaminaOffer
