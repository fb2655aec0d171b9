#pragma once

namespace Quest {

class BattleRun;
struct LogEntry;

// Damage and healing that no character deals, with the animation that shows it: poison, burns,
// captains' last blows, maps.
void showDamage(BattleRun& run, const LogEntry& entry);
void showDamageToAll(BattleRun& run, const LogEntry& entry);
void showHealing(BattleRun& run, const LogEntry& entry);
// What the enemies' barriers have taken.
void weakenBarriers(BattleRun& run, const LogEntry& entry);

}  // namespace Quest
