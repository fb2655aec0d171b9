#pragma once

#include "battle/presentations/CutInLook.h"

namespace Quest {

class Actor;
class BattleRun;
struct Battle;

// Before an exceed skill: its user, and then whom it will strengthen. A ball flies to each of them.
CutInLook exceedCutIn(const Battle& battle, const Actor& user);
// The balls alone, after an animation of the user's own.
void showExceedBalls(BattleRun& run, const Actor& user);

}  // namespace Quest
