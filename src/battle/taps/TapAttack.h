#pragma once

#include <optional>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// How a tap was judged, for the eye and the ear.
struct JudgedTap {
    Timing timing = Timing::None;
    // Whose attack judged it; nobody in a turn's first tap.
    const Actor* attacker = nullptr;
    Actor* target = nullptr;
    // The hits of the chain before it.
    int chainCount = 0;
    // Nobody strikes after it but who strikes now.
    bool isLast = false;
    // It goes on with a rush, or has missed that.
    bool isOfRush = false;
    // Something has made it harder or easier to time, and that has changed the result.
    bool wasLowered = false;
    bool wasRaised = false;
    bool hasBrokenBarrier = false;
    // Somebody has tapped; a rush goes on without that, too.
    bool isMade = true;
    // Of a tap that moves the chain: whether it has added something.
    std::optional<bool> hasRaisedChain = {};
};

// All that a tap does at once. The attacks that it lets begin or end are orders in the outcome.

// The ally is to strike: without a target the enemy under the cursor.
JudgedTap tapAlly(Battle& battle, Actor& ally, Actor* target, Outcome& outcome);
// The turn's last one, on the attack that runs.
JudgedTap tapLast(Battle& battle, Actor& attacker, Actor* target, Outcome& outcome);
// The rush goes on with its next strike, also when nobody has tapped in time.
JudgedTap tapRush(Battle& battle, Actor& rushing, bool isMade, Outcome& outcome);

}  // namespace Quest
