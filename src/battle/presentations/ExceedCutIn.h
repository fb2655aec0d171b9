#pragma once

#include <vector>

#include "battle/presentations/CutInLook.h"

namespace Quest {

class Actor;
class BattleRun;
struct Battle;
struct ExceedReach;

// Whom an exceed skill of that reach strengthens besides its user.
std::vector<const Actor*> exceedFellows(const Battle& battle, const Actor& user,
                                        const ExceedReach& reach);
// Before an exceed skill: its user, and then whom it will strengthen. A ball flies to each of them.
CutInLook exceedCutIn(const Battle& battle, const Actor& user);
// The balls alone, after an animation of the user's own.
void showExceedBalls(BattleRun& run, const Actor& user);

}  // namespace Quest
