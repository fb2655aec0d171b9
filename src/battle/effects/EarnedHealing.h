#pragma once

namespace Quest {

class BattleRun;
struct Cure;

// After its attacks, or its wave: what well timed taps and souls bring flies to the party's bar.
void showEarnedHealing(BattleRun& run);
// Healing that nobody's skill has shown, of the party or of an enemy.
void showCure(BattleRun& run, const Cure& cure);

}  // namespace Quest
