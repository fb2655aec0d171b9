#include "battle/partner/PartnerLog.h"

#include <algorithm>

#include "battle/actors/ExceedReach.h"
#include "battle/data/Contains.h"
#include "battle/partner/PartnerHub.h"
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
    // He stands in for the party that should have fallen.
    case SkillKind::Captain: return LogKind::GutsResurrection;
    default: return LogKind::None;
    }
}

// What the partner's cut-in shows of an exceed skill: its kind, and the attributes or types.
void describeExceed(const Actor& user, LogEntry& entry) {
    const ExceedReach reach = exceedReachOf(user);
    entry.attackers = {user.originalSlotIndex};
    entry.act = static_cast<int>(reach.kind);
    for (const Attribute attribute : reach.attributes) {
        entry.exceedValues.push_back(static_cast<int>(attribute));
    }
    for (const CharacterType type : reach.types) {
        entry.exceedMoreValues.push_back(static_cast<int>(type));
    }
}

bool isSame(const EnemyAct& one, const EnemyAct& other) {
    return one.behaviorType == other.behaviorType && one.actId == other.actId &&
           one.name == other.name && one.message == other.message && one.posX == other.posX &&
           one.posY == other.posY;
}

// Where the partner's phone finds the act: in a behaviour, or by its number where a redirect has
// led to it.
void nameAct(const std::vector<EnemyBehavior>& behaviours, const EnemyAct& act, LogEntry& entry) {
    entry.behavior = entry.act = -1;
    entry.randomValue = act.actId;
    for (size_t i = 0; i < behaviours.size() && entry.act < 0; ++i) {
        const std::vector<EnemyAct>& acts = behaviours[i].acts;
        const auto found = std::ranges::find_if(acts, [&act](const EnemyAct& other) {
            const std::vector<int>& options = other.behaviorOpts;
            return isSame(other, act) ||
                   (other.behaviorType == ActKind::Redirect && contains(options, act.actId));
        });
        if (found != acts.end()) {
            entry.behavior = static_cast<int>(i);
            entry.act = static_cast<int>(found - acts.begin());
        }
    }
}

LogKind kindOf(ActKind kind) {
    switch (kind) {
    // An older partner passes over a talk.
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

void tellPartner(BattleRun& run, const Actor& enemy, const EnemyAct& act) {
    LogEntry entry{.kind = kindOf(act.behaviorType), .actor = enemy.originalSlotIndex};
    nameAct(enemy.enemyAI.behaviors, act, entry);
    if (entry.kind != LogKind::None && entry.act >= 0) {
        tellPartner(run, std::move(entry));
    }
}

void tellPartnerOfFirstStrike(BattleRun& run, const Actor& enemy) {
    const std::vector<EnemyBehavior>& behaviours = enemy.enemyAI.behaviors;
    const auto first = std::ranges::find_if(behaviours, [](const EnemyBehavior& behaviour) {
        return behaviour.trigger.type == BehaviorTrigger::Preemptive;
    });
    if (first != behaviours.end()) {
        tellPartner(run, {.kind = LogKind::EnemyMessage,
                          .actor = enemy.originalSlotIndex,
                          .behavior = static_cast<int>(first - behaviours.begin())});
    }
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
    LogEntry entry{.kind = last ? LogKind::SuperCooperation : LogKind::FellowEffect,
                   .actor = last ? last->originalSlotIndex : -1};
    for (const Actor* member : members) {
        if (member != last) {
            entry.attackers.push_back(member->originalSlotIndex);
        }
    }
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
    if (entry.kind == LogKind::ExceedSkill) {
        describeExceed(user, entry);
    }
    if (entry.kind != LogKind::None) {
        tellPartner(run, std::move(entry));
    }
}

}  // namespace Quest
