#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct EnemyAct;
struct LogEntry;

// The act of an enemy that the entry names; null when there is none. A redirect leads on to the act
// that the partner's phone has drawn.
const EnemyAct* actOf(const Actor& enemy, const LogEntry& entry);

// What enemies say and do besides attacks and skills.
void announceAsTold(BattleRun& run, const LogEntry& entry);
void speakAsTold(BattleRun& run, const LogEntry& entry);
void runAwayAsTold(BattleRun& run, const LogEntry& entry);

// Turns until the enemies attack, and those of all states.
void countEnemyTurns(BattleRun& run, const LogEntry& entry);
void setEnemyTurns(BattleRun& run, const LogEntry& entry);
void countDownStates(BattleRun& run, const LogEntry& entry);

}  // namespace Quest
