#pragma once

#include <cstdint>
#include <string>

#include "arenafight/Fight.h"

// A fight between made-up teams with all kinds of skills, computed to its end. After each tick it
// is asked whether all numbers are within their bounds and whether nobody is stuck.
class RandomFight {
public:
    explicit RandomFight(uint32_t seed);

    // What went wrong, and in which tick; empty if nothing did.
    std::string fault;
    std::string log;
    int ticks = 0;
    bool isWon = false;

    static std::string description(uint32_t seed);
    static arenafight::FightFacts facts(uint32_t seed);
    static arenafight::FightMode mode(uint32_t seed);
};
