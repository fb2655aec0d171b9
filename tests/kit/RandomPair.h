#pragma once

#include <cstdint>
#include <string>

// A random battle for two, played to its end without screens: both leave the game and come back at
// any moment, and the line is bad at times. One seed gives one battle.
struct RandomPair {
    explicit RandomPair(uint32_t seed, int interruptions = 3);

    // What was wrong; empty when both saw the same battle and its end.
    std::string fault;
    bool isWon = false;
    // Turns that both phones know.
    int turns = 0;
    // So often somebody came back, in his own turn or in his partner's.
    int returnsToOwn = 0;
    int returnsToPartners = 0;
};
