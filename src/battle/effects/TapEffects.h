#pragma once

#include "battle/taps/TapAttack.h"

namespace Quest {

class BattleRun;
class StatusChip;

// Over the target: a word, or a miss.
void showJudgement(BattleRun& run, const JudgedTap& tap);
void playTapSound(const JudgedTap& tap, bool isOnlyOne);
// On the chip that was tapped.
void showTapOnChip(BattleRun& run, const StatusChip& chip, Timing timing);

}  // namespace Quest
