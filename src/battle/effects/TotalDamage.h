#pragma once

namespace Quest {

class BattleRun;

// After the party's attacks: what they have done together, and with how many hits. Nothing when
// they did nothing.
void showTotalDamage(BattleRun& run);

}  // namespace Quest
