#pragma once

#include "battle/data/Codes.h"

// What skills that work by themselves make of taps and attacks.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Somebody was tapped, and the attack of another was timed by it; the first one of a turn has
// nobody before it, and the last tap nobody after.
void answerTap(Battle& battle, Actor* tapped, Actor* attacking, Timing timing, Outcome& outcome);
// An ally has struck, which may have been critical.
void answerCritical(Battle& battle, Actor& ally, Outcome& outcome);
// It is back from its attack.
void answerAttack(Battle& battle, Actor& ally, Actor* target, Outcome& outcome);

}  // namespace Quest
