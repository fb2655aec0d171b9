#pragma once

namespace Quest {

class Actor;
class Arguments;
struct Battle;
struct Outcome;

// One of the crew becomes a fortress; the others stay in it, but for their attacks.
void raiseFortress(Battle& battle, Actor& fortress, const Arguments& places, Outcome& outcome);
// It has made room for the attacks of its crew.
void bringFortressForward(Battle& battle, Outcome& outcome);
// All are back at their places.
void fallFortress(Battle& battle, Outcome& outcome);
// The same for one that has nothing left to take blows with.
void endBrokenFortress(Battle& battle, Outcome& outcome);

}  // namespace Quest
