#pragma once

namespace Quest {

class BattleRun;
struct LogEntry;

// Who uses a skill or does something special, and which. What it does comes with a HitEffect.
void showCutIn(BattleRun& run, const LogEntry& entry);
void showEnemySkill(BattleRun& run, const LogEntry& entry);
void showHits(BattleRun& run, const LogEntry& entry);
// A character becomes another one, or itself again.
void changeForm(BattleRun& run, const LogEntry& entry);

}  // namespace Quest
