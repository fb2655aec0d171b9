#pragma once

#include <cstddef>

namespace Quest {

class BattleRun;
struct LogEntry;

// One of the partner's crew attacks after a tap; a rush strikes several times.
void attackAsTold(BattleRun& run, const LogEntry& entry);
// One of the enemies that the entry names. False when there is nobody to be struck.
bool enemyAttacks(BattleRun& run, const LogEntry& entry, size_t index);
// Who was blown away comes back.
void bringBack(BattleRun& run, const LogEntry& entry);

}  // namespace Quest
