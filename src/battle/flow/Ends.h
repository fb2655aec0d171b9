#pragma once

#include "battle/actors/TeamStatus.h"
#include "battle/flow/DirectorState.h"

namespace Quest {

class Battle;
class BattleRun;

// A side's turn is over: what it ends, and who is next.
void finishTurn(BattleRun& run);
// The wave's last enemy has fallen. Before another wave the party pays for its hunger, and takes
// the healing that it has collected.
void winWave(BattleRun& run);
// The wave is won, and nothing is left to do in it.
void finishWave(BattleRun& run);
// Whether that has happened: a party that falls afterwards has won all the same.
bool isWaveFinished(const Battle& battle);
// What hurts between two turns or waves comes one after the other; this enters the first that is
// due behind the given state, or goes on.
void enterNextHarm(BattleRun& run, DirectorState after);

void loseBattle(BattleRun& run, GameOverReason reason);
// When nobody of the party stands any more, the game is over; the state's work ends with that.
bool loseIfFallen(BattleRun& run, GameOverReason reason);

bool areEnemiesBeaten(const BattleRun& run);
// An enemy has been beaten, but is still there to be seen.
bool isEnemyFalling(const BattleRun& run);
// All enemies are beaten, and the allies have come to rest.
bool isWaveWon(const BattleRun& run);

// The partner has won the wave: what runs down with a turn does so on his side.
bool followsPartner(const BattleRun& run);

// Where a new turn of the party begins: a battle for two asks first whose it is.
DirectorState nextTurnOf(const BattleRun& run);

}  // namespace Quest
