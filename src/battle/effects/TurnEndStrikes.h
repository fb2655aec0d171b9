#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Blows that nobody deals himself are seen before they hurt: the director waits until they hit.

// Those of captains and states after the party's attacks, and the healing that it has earned. Each
// hurts as it hits, and those that find no enemy any more aren't seen.
void showBlowsAfterAttacks(BattleRun& run);
// That of a state that covers the map, once in a wave.
void showBlowOfMap(BattleRun& run);
// That of a captain who strikes before a wave's first turn.
void showFirstStrike(BattleRun& run, const Actor& captain);
// What a captain has done after the attacks because luck would have it: to the marked enemy, or to
// all.
void showLuckyStrike(BattleRun& run, const Actor& captain, const Actor* target);
// Those that answer the enemies' attacks, on both sides.
void showBlowsAfterEnemies(BattleRun& run);
// What wears the party down as the enemies' turn passes.
void showHarmToParty(BattleRun& run);
// The same when the wave is won before they could act; each of it hurts as it hits.
void bringHarmAfterWave(BattleRun& run);
void showHunger(BattleRun& run);
void showSelfHarm(BattleRun& run);
// In a fierce battle the party pays for each skill and special action, but not for plain taps.
void showPayment(BattleRun& run, Actor& ally);

}  // namespace Quest
