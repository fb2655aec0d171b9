#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct LogEntry;

// All that a skill has changed, as the entry tells it: territories, states, barriers, health.
void applyHits(BattleRun& run, Actor& user, const LogEntry& entry);

}  // namespace Quest
