#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
class BattleRun;
class StatusChip;

// How a tap was judged, for the eye and the ear.
struct JudgedTap {
    Timing timing = Timing::None;
    // Whose attack judged it; nobody in a turn's first tap.
    const Actor* attacker = nullptr;
    Actor* target = nullptr;
    // The hits of the chain before it.
    int chainCount = 0;
    bool isLast = false;
    // It goes on with a rush, or has missed that.
    bool isOfRush = false;
    // Something has made it harder or easier to time, and that has changed the result.
    bool wasLowered = false;
    bool wasRaised = false;
    bool hasBrokenBarrier = false;
};

// Over the target: a word, or a miss.
void showJudgement(BattleRun& run, const JudgedTap& tap);
void playTapSound(const JudgedTap& tap, bool isOnlyOne);
// On the chip that was tapped.
void showTapOnChip(BattleRun& run, const StatusChip& chip, Timing timing);

}  // namespace Quest
