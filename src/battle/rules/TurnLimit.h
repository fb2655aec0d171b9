#pragma once

namespace Quest {

struct Battle;

// Whether the quest had to be won within fewer turns than have begun. A continue gives them all
// anew, where it may save the party.
bool isTurnLimitExceeded(const Battle& battle);
// How many turns may still begin, the present one included; only where there is a limit.
int turnsLeft(const Battle& battle);
// Whether the quest is lost with the last turn, whatever the player pays.
bool isTurnLimitFinal(const Battle& battle);
// Whether a fallen party can be paid for: not when the last of them has begun, nor when it is the
// partner's that has fallen.
bool mayPayToGoOn(const Battle& battle);
// The player should hurry.
bool areTurnsRunningOut(const Battle& battle);

}  // namespace Quest
