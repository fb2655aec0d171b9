#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// One captain gets hungry when he isn't fed for some turns of fighting. Then he strikes of his own
// accord, after all others; who is fed leads with another skill for a turn.

// The battle begins, or he becomes captain.
void fillUp(const Battle& battle, Actor& ally);
// A turn has passed.
void countDownHunger(Battle& battle, Outcome& outcome);
// Exchanged, bound or blown away: he begins anew.
void resetHunger(Battle& battle, Actor& captain, Outcome& outcome);

// Who strikes next in this turn; null when all have.
Actor* nextHungry(const Battle& battle);
// The enemy that draws the attacks, or any.
Actor* hungryTarget(Battle& battle);

}  // namespace Quest
