#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct Blow;

// The scores with which players who follow each other compete. A paid continue begins them anew.

void scoreBlow(Battle& battle, const Blow& blow);
// All hits of one attack by an ally.
void scoreAttack(Battle& battle, int64_t damage);
// An enemy that some rankings count was felled.
void scoreKill(Battle& battle, const Actor& enemy);
void scoreTurn(Battle& battle);
void resetScores(Battle& battle);
// From all that was counted; the battle is over or pauses.
void workOutScores(Battle& battle, bool isCleared);

}  // namespace Quest
