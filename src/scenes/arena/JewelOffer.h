#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"

class RZNormalScene;

// Asks whether the player wants more fights for a jewel. Who has none may go to the shop, and is
// asked again when he is back.
struct JewelOffer {
    // Time goes on while he is asked, or at the shop.
    std::function<bool()> isNeeded;
    std::vector<std::string> question;
    std::vector<std::string> withoutJewels;
    std::function<void()> buy;
    FastDelegate0 askAgain;

    void show(RZNormalScene& screen) const;

private:
    void choose(RZNormalScene& screen) const;
};
