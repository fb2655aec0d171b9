#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"

class RZNormalScene;

// Asks whether the player wants more fights for a jewel. Who has none may go to the shop, and is
// asked again when he is back.
struct ChallengeOffer {
    // Asked before each step, since time goes on while he is asked, or at the shop.
    std::function<bool()> isNeeded;
    std::vector<std::string> question;
    std::vector<std::string> withoutJewels;
    // Yes and no where nothing else is said.
    std::string toShop = {};
    std::string notToShop = {};
    std::function<void()> buy;
    FastDelegate0 askAgain;

    void show(RZNormalScene& screen) const;

private:
    void choose(RZNormalScene& screen) const;
};
