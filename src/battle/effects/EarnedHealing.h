#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct Cure;

// After its attacks, or its wave: what well timed taps bring flies to the party's bar.
void showEarnedHealing(BattleRun& run);
// So do the souls of the fallen, once the enemies have acted or the wave is won. Whether all have
// arrived.
bool letSoulsFly(const BattleRun& run);
// Healing that nobody's skill has shown, of the party or of an enemy.
void showCure(BattleRun& run, const Cure& cure, bool isHeard = true);
void showMapCure(BattleRun& run, const Actor& healed);
// What the party has collected, before it eats.
void showCollected(BattleRun& run);

}  // namespace Quest
