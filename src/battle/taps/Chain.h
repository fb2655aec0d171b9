#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Notes how a tap was timed, for all that counts the taps of a turn; the streak that a state waits
// for takes effect. Not told for the later strikes of a rush.
void noteTiming(Battle& battle, Timing timing, Outcome& outcome);

// By what a tap was judged. A rush breaks the chain with its first strike or not at all; only
// whoever follows it counts as one more tap.
enum class ChainTap { OfAttack, OfFirstRush, OfLaterRush, AfterRush };

// The chain goes on with a tap that was judged, or breaks. It grows by the skills of the character
// who was tapped before. Whether the tap has added something, however little of that counts.
bool moveChain(Battle& battle, const Actor* previous, Timing timing, ChainTap tap,
               Outcome& outcome);
// What the chain multiplies damage by now.
float shownChain(const Battle& battle);

}  // namespace Quest
