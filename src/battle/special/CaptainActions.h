#pragma once

#include "battle/data/PassiveEffects.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// What a captain can do besides his skill: jump out of reach, hide, go into another gear or let the
// party fight as one. Asked for by a swipe; None when there is nothing, or not now.
CaptainEffect captainActionOf(const Battle& battle, const Actor& captain);
// Does all that he can do now.
void takeCaptainActions(Battle& battle, Actor& captain, Outcome& outcome);

// The party's turn begins: who can jump by now may do so from this turn on.
void allowJumps(Battle& battle);
// A jump lasts for the turn in which it is made, and the next.
constexpr int JUMP_TURNS = 2;
// The party's turn is over: who has jumped comes down.
void landJumps(Battle& battle, Outcome& outcome);
// A whole turn, or a wave, has passed for those who hide, have changed gear, are hungry or fight as
// one.
void countDownCaptainActions(Battle& battle, Outcome& outcome);
// The captain loses his office, or his skill is bound: with it go his form and the party's.
void endCaptainActions(Battle& battle, Actor& captain, Outcome& outcome);
// The party begins anew.
void forgetCaptainActions(Battle& battle, Outcome& outcome);

}  // namespace Quest
