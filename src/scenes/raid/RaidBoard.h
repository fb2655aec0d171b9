#pragma once

#include <functional>

#include "data/event/EventStanding.h"
#include "scenes/raid/RaidState.h"

namespace engine {
class Node;
}

// What the buttons around the strip ask for.
struct RaidBoardTaps {
    std::function<void()> help;
    std::function<void()> boosts;
    std::function<void()> calls;
    std::function<void()> boxes;
    std::function<void()> ranking;
    std::function<void()> otherEvent;
    std::function<void()> missions;
    std::function<void()> alliances;  // for who isn't in one
    std::function<void()> members;
    std::function<void()> crews;
};

// The raid's screen without its strip: title, coins, the time that is left, and the buttons.
engine::Node* createRaidBoard(const RaidState& state, const EventStanding& standing,
                              const RaidBoardTaps& taps);
// Whether places in the raid give something.
bool isRaidRanked(int eventId);
