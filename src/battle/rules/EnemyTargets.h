#pragma once

#include "battle/data/EffectType.h"

namespace Quest {

class Actor;
struct Battle;
struct BattleField;

// Whether the enemies can reach anybody of the party: some may be in the air or blown away.
bool isAnybodyThere(const BattleField& field);
// Whom an enemy attacks; null when nobody is left.
Actor* chooseTarget(Battle& battle, Actor& enemy);
// Aims at whom a skill that begins with this effect is for: itself, or anybody of the party.
void aimSkill(Battle& battle, Actor& enemy, EffectType firstEffect);

}  // namespace Quest
