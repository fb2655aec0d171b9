#pragma once

#include <string>

namespace Quest {

class BattleRun;

// What the battle says in large letters. The director waits for each.
void showQuestTitle(BattleRun& run, const std::string& title);
// The wave counts from 1.
void showWaveNumber(BattleRun& run, int wave, int waveCount);
void showBossWarning(BattleRun& run);
// Leads out of the battle.
void showQuestClear(BattleRun& run, const std::string& title, bool keepsMusic);

}  // namespace Quest
