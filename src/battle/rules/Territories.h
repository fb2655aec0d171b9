#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct BattleField;
struct SkillEffect;

// The ground that a side has claimed makes its attacks stronger, and spares it damage.
int64_t withTerritories(const BattleField& field, const Actor& actor, int64_t attack);
int64_t afterTerritories(const BattleField& field, const Actor& target, const Actor& attacker,
                         int64_t damage);
// A side claims ground by a skill. It drives the other side off; what it has claimed before for the
// same characters is replaced when the new claim lasts longer. Whether anything is new.
bool claimTerritory(BattleField& field, const Actor& owner, const SkillEffect& effect);
// A turn has passed.
void countDownTerritories(BattleField& field);

}  // namespace Quest
