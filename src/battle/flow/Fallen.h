#pragma once

#include "battle/actors/Orders.h"

namespace Quest {

class BattleRun;

// Enemies whose health is gone stand until somebody looks: this lets them fall. The killer may be
// none.
void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill = false);
// One that something has felled outright.
void fell(BattleRun& run, Actor& enemy, const orders::Fall& fall);
// Only lets it fall: who has a last act falls after it. Whether it falls now.
bool letFall(const BattleRun& run, Actor& enemy, const orders::Fall& fall);
// It has acted for the last time, unless that has given it new health.
void endLastAct(BattleRun& run, Actor& enemy);

}  // namespace Quest
