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
// The last of them has begun: who pays to go on would have none to do it in.
bool isLostForGood(const Battle& battle);
// The player should hurry.
bool areTurnsRunningOut(const Battle& battle);

}  // namespace Quest
