#include "battle/partner/PartnerLog.h"

#include "battle/flow/BattleRun.h"
#include "battle/partner/PartnerHub.h"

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
    case SkillKind::SuperCooperation: return LogKind::SuperCooperation;
    case SkillKind::CoopAction: return LogKind::CoopAction;
    case SkillKind::Captain: return LogKind::CaptainAction;
    default: return LogKind::None;
    }
}

// What the partner's cut-in shows of an exceed skill: its kind, and the attributes or types.
void describeExceed(const Actor& user, LogEntry& entry) {
    entry.attackers = {user.originalSlotIndex};
    if (user.usesExceedMultipleSkill) {
        entry.act = static_cast<int>(ExceedKind::Multiple);
        entry.exceedValues = user.extraExceedTrademarks;
        entry.exceedMoreValues = user.extraExceedTypes;
    } else if (user.usesExceedTypeSkill) {
        entry.act = static_cast<int>(ExceedKind::Type);
        entry.exceedMoreValues = {static_cast<int>(user.exceedCharacterType)};
    } else {
        entry.act = static_cast<int>(ExceedKind::Attribute);
        entry.exceedValues = {static_cast<int>(user.attributeInForce())};
    }
}

}  // namespace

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

void tellPartner(BattleRun& run, const Actor& user, SkillKind kind) {
    LogEntry entry{.kind = kindOf(kind), .actor = user.originalSlotIndex};
    if (entry.kind == LogKind::ExceedSkill) {
        describeExceed(user, entry);
    }
    // What an enemy does is told with his choice.
    if (entry.kind != LogKind::None && user.team == Team::Allies) {
        tellPartner(run, std::move(entry));
    }
}

}  // namespace Quest
