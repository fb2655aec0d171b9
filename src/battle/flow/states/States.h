#pragma once

// What the director does in its states, for the table in DirectorStates.cpp. Each answers whether
// it is done; otherwise it is asked again with the next tick.
namespace Quest {
class BattleRun;
}

namespace Quest::states {

// ---- BattleStart.cpp ----
bool showTitle(BattleRun& run);
bool showSupporters(BattleRun& run);
bool openFirstWave(BattleRun& run);

// ---- Waves.cpp ----
bool tellWaveStory(BattleRun& run);
bool startNextWave(BattleRun& run);
bool tellStoryBeforeFight(BattleRun& run);
bool warnOfBoss(BattleRun& run);
bool showWave(BattleRun& run);
bool tellStoryOfEnemies(BattleRun& run);
bool setUpWave(BattleRun& run);
bool decideWhoBegins(BattleRun& run);

// ---- PlayerTurn.cpp ----
bool startPlayerTurn(BattleRun& run);
bool playPlayerTurn(BattleRun& run);
bool closePlayerTurn(BattleRun& run);

// ---- EnemyTurn.cpp ----
bool playEnemyTurn(BattleRun& run);
bool playEnemiesAfterTurn(BattleRun& run);
bool endAttacks(BattleRun& run);
bool startNextTurn(BattleRun& run);

// ---- QuestEnd.cpp ----
bool tellLastStory(BattleRun& run);
bool showClear(BattleRun& run);
bool isLeft(BattleRun& run);
bool fadeOut(BattleRun& run);

}  // namespace Quest::states
