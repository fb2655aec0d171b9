#pragma once

#include "battle/data/Codes.h"
#include "battle/rules/Outcome.h"

namespace Quest {

class Actor;
struct Battle;

// Whether the place of its tap, from 1 on, is one at which the character can rush.
bool isRushOrder(const Actor& actor, int order);
// The party pays for each strike with its health, and never with all of it.
bool canPayRush(const Battle& battle, const Actor& actor);

// His tap calls for a rush; there is no other in this turn.
void planRush(Battle& battle, const Actor& tapped);
// An ally is gone. If his first strike was awaited, others may be tapped again.
void missRush(Battle& battle, const Actor& ally);
void beginRush(Battle& battle, Actor& actor);
// The next strike, after a tap of this timing; pays for it. The last one comes when the taps are
// used up, badly timed or can't be paid any more. All that the rush does is to come with it.
Motion nextRushStrike(Battle& battle, Actor& actor, Timing timing, Outcome& outcome);
void endRush(Battle& battle);
// Whether he may strike next: who has gone on with the rush comes first.
bool mayFollowRush(const Battle& battle, const Actor& ally);
// Taps call for its next strike, and for nobody else. Whoever is tapped during the last one follows
// it.
bool isRushGoingOn(const Battle& battle);

}  // namespace Quest
