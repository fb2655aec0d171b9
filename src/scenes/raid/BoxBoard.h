#pragma once

#include <array>
#include <functional>

#include "scenes/raid/BoxState.h"

namespace engine {
class Node;
}

// What the buttons of the boxes' screen ask for.
struct BoxBoardTaps {
    std::function<bool(int count)> draw;  // false while the screen is busy
    std::function<void()> reset;
    std::function<void()> list;
    std::function<void()> character;
    std::function<void()> store;
    std::function<void()> help;
    std::function<void()> event;  // none while that isn't held
    std::function<void()> other;  // none while only one gacha is open
    std::function<void()> bonds;  // while the event isn't held
    int64_t otherGacha = 0;
    bool hasNewGoods = false;
};

// The boxes' screen: the character that the gacha praises, tickets, and the buttons.
engine::Node* createBoxBoard(const BoxState& state, const BoxBoardTaps& taps);
