#include "battle/presentations/PlaySkillStep.h"

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/presentations/Presentation.h"
#include "battle/skills/SkillEngine.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

constexpr int kTicksUntilEffect = 10;

const Skill& skillOf(const Actor& user, SkillKind kind) {
    switch (kind) {
    case SkillKind::Exceed: return user.exceedSkill();
    case SkillKind::LastTap: return user.lastTapSkill;
    case SkillKind::SuperCooperation: return user.superCooperation;
    case SkillKind::Rush: return user.rushAttack;
    case SkillKind::Initial: return user.initialSkill;
    case SkillKind::CoopAction: return user.coopAction;
    default: return user.team == Team::Enemies ? user.actSkill : user.skill;
    }
}

}  // namespace

void PlaySkillStep::start() {
    m_user->status.actionState = ActionState::UsesSkill;
    notBuilt("cut-ins of skills");
}

bool PlaySkillStep::tick() {
    if (++m_ticks < kTicksUntilEffect) {
        return true;
    }
    takeEffect();
    if (m_user->isStanding()) {
        m_user->status.actionState = ActionState::Idle;
    }
    m_run.events->send(FinishSkill{m_user, m_kind});
    return false;
}

void PlaySkillStep::takeEffect() {
    const Skill& skill = skillOf(*m_user, m_kind);
    // The skill may change its user, and with him itself.
    const std::vector<SkillCondition> conditions = skill.conditions;
    const std::vector<SkillEffect> effects = skill.effects;
    Outcome outcome;
    SkillEngine(*m_run.battle)
        .use(*m_user, {.kind = m_kind, .conditions = conditions, .effects = effects}, outcome);
    m_run.logic->show(outcome);
}

void playSkill(BattleRun& run, Actor& user, SkillKind kind) {
    run.elements->add<Presentation>(
        std::make_unique<PlaySkillStep>(run, engine::Ref<Actor>(&user), kind));
}

}  // namespace Quest
