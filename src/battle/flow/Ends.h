#pragma once

#include "battle/actors/TeamStatus.h"

namespace Quest {

class BattleRun;

// A side's turn is over: what it ends, and who is next.
void endTurn(BattleRun& run);
// The wave is won.
void endWave(BattleRun& run);
void loseBattle(BattleRun& run, GameOverReason reason);
// When nobody of the party stands any more, the game is over; the state's work ends with that.
bool hasPartyFallen(BattleRun& run, GameOverReason reason);

// Whether all enemies are out, the allies have come to rest, and nothing is on its way.
bool isWaveWon(const BattleRun& run);

}  // namespace Quest
