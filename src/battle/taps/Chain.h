#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Notes how a tap was timed, for all that counts the taps of a turn; the streak that a state waits
// for takes effect. Not told for the later strikes of a rush.
void noteTiming(Battle& battle, Timing timing, Outcome& outcome);

// The chain goes on with a tap that was judged, or breaks. It grows by the skills of the character
// who was tapped before.
void moveChain(Battle& battle, const Actor* previous, Timing timing);
// What the chain multiplies damage by now.
float shownChain(const Battle& battle);

}  // namespace Quest
