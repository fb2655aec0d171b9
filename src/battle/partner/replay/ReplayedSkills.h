#pragma once

namespace Quest {

class BattleRun;
struct LogEntry;

// Who uses a skill or does something special, and which. What it does comes with a HitEffect.
void showCutIn(BattleRun& run, const LogEntry& entry);
// Several characters act together.
void showJointCutIn(BattleRun& run, const LogEntry& entry);
void showEnemySkill(BattleRun& run, const LogEntry& entry);
void showHits(BattleRun& run, const LogEntry& entry);
// A skill whose movie the partner taps: its cut-in, the movie, and how well he has done it.
void showMovieSkill(BattleRun& run, const LogEntry& entry);
void showMovieResult(BattleRun& run, const LogEntry& entry);
// Hands a tap of the partner's to the movie that runs. False without one, or for other entries.
bool tellMovie(BattleRun& run, const LogEntry& entry);
// A character becomes another one, or itself again.
void changeForm(BattleRun& run, const LogEntry& entry);
// Whether the entry is about a member of a party that becomes one figure or falls apart again.
bool gathers(const LogEntry& entry);

}  // namespace Quest
