#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// What states do by themselves as long as they last: poisons, burns, strikes after the attacks, and
// healing.

// How many perfect taps of this turn will burn the party.
void noteBurns(Battle& battle);
// The party's turn is over; what its characters have laid on the enemies works.
void wearEnemiesDown(Battle& battle, Outcome& outcome);
// The enemies have acted.
void wearPartyDown(Battle& battle, Outcome& outcome);
// The wave is won before the enemies could act.
void wearPartyDownAfterWave(Battle& battle, Outcome& outcome);
// In a fierce battle each attack of the party's hurts itself, too.
void payForAttack(Battle& battle, Outcome& outcome);
void healEnemies(Battle& battle, Outcome& outcome);

}  // namespace Quest
