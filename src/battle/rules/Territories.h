#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct BattleField;

// The ground that a side has claimed makes its attacks stronger, and spares it damage.
int64_t withTerritories(const BattleField& field, const Actor& actor, int64_t attack);
int64_t afterTerritories(const BattleField& field, const Actor& target, const Actor& attacker,
                         int64_t damage);
// A turn has passed.
void countDownTerritories(BattleField& field);

}  // namespace Quest
