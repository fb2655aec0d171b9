/*
 * Turns what happens in this player's turn into log entries and gives them to the hub's recorder.
 * The overloads for an outcome, an entry and a strike lead there directly and do nothing without a
 * partner; the others build an entry first and pass it through the one for entries, so they
 * needn't check for him. Actors are named by originalSlotIndex, the place under which the
 * partner's game can find its own counterpart.
 */
#include "battle/partner/PartnerLog.h"

#include "battle/actors/ExceedReach.h"
#include "battle/partner/PartnerHub.h"
#include "battle/presentations/ExceedCutIn.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

LogKind kindOf(SkillKind kind) {
    switch (kind) {
    case SkillKind::Skill: return LogKind::Skill;
    case SkillKind::Exceed: return LogKind::ExceedSkill;
    case SkillKind::Versus: return LogKind::VersusSkill;
    case SkillKind::Ship: return LogKind::ShipSkill;
    case SkillKind::LastTap: return LogKind::LastTapSkill;
    case SkillKind::Rush: return LogKind::RushAttackCutIn;
    case SkillKind::CoopAction: return LogKind::CoopAction;
    // The captain stands in for the party that should have fallen.
    case SkillKind::Captain: return LogKind::GutsResurrection;
    // None means that the callers tell nothing at all.
    default: return LogKind::None;
    }
}

// What the partner's cut-in shows of an exceed skill: its kind, the attributes or types, and whom
// it strengthens.
void describeExceed(const Battle& battle, const Actor& user, LogEntry& entry) {
    const ExceedReach reach = exceedReachOf(user);
    for (const Actor* const fellow : exceedFellows(battle, user, reach)) {
        entry.attackers.push_back(fellow->originalSlotIndex);
    }
    // For an exceed skill, act holds the kind of its reach, not a choice's place as it does for an
    // enemy's act.
    entry.act = static_cast<int>(reach.kind);
    for (const Attribute attribute : reach.attributes) {
        entry.exceedValues.push_back(static_cast<int>(attribute));
    }
    for (const CharacterType type : reach.types) {
        entry.exceedMoreValues.push_back(static_cast<int>(type));
    }
}

LogKind kindOf(ActKind kind) {
    switch (kind) {
    // A partner with an older game passes over a talk.
    case ActKind::Talk:
    case ActKind::Speech: return LogKind::EnemySpeech;
    case ActKind::Skill: return LogKind::EnemySkill;
    case ActKind::Twice:
    case ActKind::Charge: return LogKind::EnemyMessage;
    case ActKind::RunAway: return LogKind::EnemyRunsAway;
    default: return LogKind::None;
    }
}

}  // namespace

void tellPartner(BattleRun& run, const Actor& enemy, const EnemyChoice& choice) {
    if (const LogKind kind = kindOf(choice.act.behaviorType); kind != LogKind::None) {
        // The act's id travels in randomValue, while act holds the place of the choice.
        tellPartner(run, {.kind = kind,
                          .actor = enemy.originalSlotIndex,
                          .behavior = choice.behavior,
                          .act = choice.place,
                          .randomValue = choice.act.actId});
    }
}

void tellPartnerOfFirstStrike(BattleRun& run, const Actor& enemy, const EnemyChoice& choice) {
    // Here the announcer fills the field that otherwise holds the choice's behavior; act and
    // randomValue keep their defaults.
    tellPartner(run, {.kind = LogKind::EnemyMessage,
                      .actor = enemy.originalSlotIndex,
                      .behavior = choice.announcer});
}

void tellPartner(BattleRun& run, const Outcome& outcome) {
    if (run.partner) {
        run.partner->recorder().tell(outcome);
    }
}

void tellPartner(BattleRun& run, LogEntry entry) {
    if (run.partner) {
        run.partner->recorder().tell(std::move(entry));
    }
}

void tellPartner(BattleRun& run, const Actor& attacker, const LogRecorder::Strike& strike) {
    if (run.partner) {
        run.partner->recorder().tell(attacker, strike);
    }
}

void tellPartner(BattleRun& run, const Actor* last, const std::vector<const Actor*>& members) {
    // With members at places 0, 2 and 3 and the one at 2 as last, the actor is 2 and the attackers
    // are 0 and 3. With last null, the actor is -1 and all three are attackers.
    LogEntry entry{.kind = last ? LogKind::SuperCooperation : LogKind::FellowEffect,
                   .actor = last ? last->originalSlotIndex : -1};
    for (const Actor* member : members) {
        if (member != last) {
            entry.attackers.push_back(member->originalSlotIndex);
        }
    }
    // A super cooperation is told even if nobody but its last member took part; a fellow effect
    // without fellows is dropped.
    if (last || !entry.attackers.empty()) {
        tellPartner(run, std::move(entry));
    }
}

void tellPartner(BattleRun& run, const Actor& user, SkillKind kind) {
    // What an enemy does is told with its act, and a movie to tap when it begins.
    if (user.team != Team::Allies || (kind == SkillKind::Skill && user.isActionSkill)) {
        return;
    }
    LogEntry entry{.kind = kindOf(kind), .actor = user.originalSlotIndex};
    // Other kinds need no more than the user's place; this one also lists whom it reaches, for the
    // cut-in.
    if (entry.kind == LogKind::ExceedSkill) {
        describeExceed(*run.battle, user, entry);
    }
    if (entry.kind != LogKind::None) {
        tellPartner(run, std::move(entry));
    }
}

}  // namespace Quest
