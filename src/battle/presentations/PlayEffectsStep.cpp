/*
 * Shows a list of effects one by one and applies them together at the end, so that nothing counts
 * before the last has been seen. If the team has no HP left, the step ends at once and the effects
 * not yet applied are dropped.
 */
#include "battle/presentations/PlayEffectsStep.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/presentations/HitEffect.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Readiness.h"

namespace Quest {

bool PlayEffectsStep::tick() {
    constexpr int kLeastTicks = 5;
    if (m_run.battle->field.status.teamHp <= 0) {
        return false;
    }
    if (--m_ticksLeft > 0 || m_run.waits->any({Wait::Exchange})) {
        return true;
    }
    if (m_next < m_effects.size()) {
        const SkillEffect& effect = m_effects[m_next++];
        const AimWithoutSkill aim(*m_run.battle, *m_user, effect);
        // An effect that reports 3 ticks still gets 5, and the last one also runs out its time
        // before the effects are applied.
        m_ticksLeft =
            std::max(kLeastTicks, showEffect(m_run, cameOf(*m_run.battle, *m_user, effect)));
        return true;
    }
    Outcome outcome;
    for (const SkillEffect& effect : m_effects) {
        const AimWithoutSkill aim(*m_run.battle, *m_user, effect);
        SkillEngine(*m_run.battle).apply(*m_user, effect, outcome);
    }
    refreshReadiness(*m_run.battle, outcome);
    m_run.logic->show(outcome);
    return false;
}

}  // namespace Quest
