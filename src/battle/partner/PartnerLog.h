#pragma once

#include "battle/partner/LogRecorder.h"

namespace Quest {

class BattleRun;
struct EnemyChoice;
struct Outcome;

// Lets the partner see what this player's turn brings. What rules have changed passes by here when
// it is shown; what no outcome tells is said by whoever does it. A battle alone has nobody to tell.
void tellPartner(BattleRun& run, const Outcome& outcome);
void tellPartner(BattleRun& run, LogEntry entry);
void tellPartner(BattleRun& run, const Actor& attacker, const LogRecorder::Strike& strike);
// What an enemy does of its own accord, besides attacking.
void tellPartner(BattleRun& run, const Actor& enemy, const EnemyChoice& choice);
// It says that it strikes before the party.
void tellPartnerOfFirstStrike(BattleRun& run, const Actor& enemy, const EnemyChoice& choice);
// A character uses a skill of this kind; what it does is told when that is over.
void tellPartner(BattleRun& run, const Actor& user, SkillKind kind);
// Whose tap completes a super cooperation lets the others join him; without him they are fellows
// who strengthen it.
void tellPartner(BattleRun& run, const Actor* last, const std::vector<const Actor*>& members);

}  // namespace Quest
