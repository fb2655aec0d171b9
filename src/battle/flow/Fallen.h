#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Enemies whose health is gone stand until somebody looks: this lets them fall. The killer may be
// none.
void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill = false);
// The same for one that is beaten, and no more: who has a last act falls after it.
void letFall(BattleRun& run, Actor& enemy, Actor* killer, bool isBySkill = false);

}  // namespace Quest
