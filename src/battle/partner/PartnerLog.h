#pragma once

#include "battle/partner/LogRecorder.h"

namespace Quest {

class BattleRun;
struct EnemyChoice;
struct Outcome;

// Lets the partner see what this player's turn brings: each outcome as it is shown, and with the
// other forms what no outcome tells. In a battle without a partner nothing happens.
void tellPartner(BattleRun& run, const Outcome& outcome);
void tellPartner(BattleRun& run, LogEntry entry);
void tellPartner(BattleRun& run, const Actor& attacker, const LogRecorder::Strike& strike);
// What an enemy does of its own accord, besides attacking.
void tellPartner(BattleRun& run, const Actor& enemy, const EnemyChoice& choice);
// The enemy announces that it will strike before the party.
void tellPartnerOfFirstStrike(BattleRun& run, const Actor& enemy, const EnemyChoice& choice);
// A character uses a skill of this kind; what it does is told when that is over.
void tellPartner(BattleRun& run, const Actor& user, SkillKind kind);
// Members strike together in a super cooperation, which "last" has completed with his tap; without
// him they are fellows who only strengthen it.
void tellPartner(BattleRun& run, const Actor* last, const std::vector<const Actor*>& members);

}  // namespace Quest
