#pragma once

#include <cstdint>

namespace Quest {

struct Battle;
struct BattleField;
struct Outcome;

// The party has made its attacks, and captains and ship have struck once more: it is healed, and
// what luck brings comes. When its wave is over it gets back, too, what captains have put by of its
// damage.
void endPartysAttacks(Battle& battle, bool isWaveOver, Outcome& outcome);
// The enemies who are left have made theirs. Some captains answer with an effect, maybe on those
// who have struck.
void answerEnemiesAttacks(Battle& battle, Outcome& outcome);
// Once all blows behind the attacks were seen, or the wave is won: what has held against them is
// used up, and the fallen heal the party.
void endEnemiesAttacks(Battle& battle, Outcome& outcome);

// Fallen enemies leave something that heals the party.
bool absorbsSouls(const Battle& battle);
// Souls that the party can't absorb any more are lost for good.
void keepSouls(Battle& battle);

// A part of the damage that the party takes is put by.
void stockHealing(Battle& battle, int64_t damage);
// All healing that was put by, which is then gone.
double takeStockedHealing(BattleField& field);

}  // namespace Quest
