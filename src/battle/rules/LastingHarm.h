#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// What states do by themselves as long as they last: poisons, burns, strikes after the attacks, and
// healing.

// The party's turn is over; what its characters have laid on the enemies works.
void wearEnemiesDown(Battle& battle, Outcome& outcome);
// The enemies have acted.
void wearPartyDown(Battle& battle, Outcome& outcome);
void healSides(Battle& battle, Outcome& outcome);

}  // namespace Quest
