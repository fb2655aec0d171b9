#pragma once

#include <cstdint>
#include <vector>

namespace Quest {

class Actor;
struct BattleField;
struct SkillEffect;
struct Territory;

// The ground that a side has claimed makes its attacks stronger, and spares it damage.
int64_t withTerritories(const BattleField& field, const Actor& actor, int64_t attack);
int64_t afterTerritories(const BattleField& field, const Actor& target, const Actor& attacker,
                         int64_t damage);
// A side claims ground by a skill. It drives the other side off; what it has claimed before for the
// same characters is replaced when the new claim lasts longer. All that it claims, also where the
// old claim stays.
std::vector<Territory> claimTerritory(BattleField& field, const Actor& owner,
                                      const SkillEffect& effect);
// A turn has passed. That of the enemies stays as it is while the party is attacking.
void countDownTerritories(BattleField& field, bool hasPartyAttacked);
// The party has fallen and loses its ground.
void loseTerritories(BattleField& field);

}  // namespace Quest
