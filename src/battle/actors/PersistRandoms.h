#pragma once

namespace Quest {

class Actor;
struct Battle;

// Draws that come out the same after a resume: a shuffled list of the numbers 0 to 99, which the
// save holds, and each ally's place in it.
void shufflePersistRandoms(Battle& battle);
// The ally's next number. Whoever has no place in the list gets a new one.
int drawPersistRandom(Battle& battle, Actor& actor);
// All allies move on, with each turn, wave and death.
void movePersistRandoms(Battle& battle);

}  // namespace Quest
