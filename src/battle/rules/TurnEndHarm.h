#pragma once

#include "battle/data/Codes.h"

namespace Quest {

struct Battle;
struct Outcome;

// What strikes or heals the sides between two turns, each with its question.
bool paysForHunger(const Battle& battle);
void payForHunger(Battle& battle, Outcome& outcome);
bool hurtsItself(const Battle& battle);
void hurtItself(Battle& battle, Outcome& outcome);
void explodeBombs(Battle& battle, Outcome& outcome);

// Some effects of a map come with every so many turns only.
void countMapEffects(Battle& battle);
// Effects for certain waves begin anew where the wave before wasn't one of them.
void restartMapEffects(Battle& battle);
bool isMapEffectDue(const Battle& battle);
void applyMapEffect(Battle& battle, Outcome& outcome);
// Whether it hurts that side now.
bool isStruckByMap(const Battle& battle, Team team);
// Whether it heals the party in some turns.
bool healsByMap(const Battle& battle);

// What recovery slots have collected; it raises nobody who has fallen.
bool hasCollected(const Battle& battle);
void healCollected(Battle& battle, Outcome& outcome);

}  // namespace Quest
