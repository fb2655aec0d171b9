#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Enemies whose health is gone stand until somebody looks: this lets them fall. The killer may be
// none.
void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill = false);

}  // namespace Quest
