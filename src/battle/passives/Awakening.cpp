#include "battle/passives/Awakening.h"

#include <algorithm>

#include "battle/passives/Bonuses.h"
#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

// All that its effect asks for besides.
bool doOthersHold(const Battle& battle, const PassiveEffect& effect, const Actor& captain) {
    const auto holds = [&](const PassiveCondition& condition) {
        return condition.type == PassiveConditionType::Awakened ||
               conditionHolds(battle, condition, &captain);
    };
    return effect.needsOneCondition || std::ranges::all_of(effect.conditions, holds);
}

}  // namespace

void awaken(Battle& battle, Actor& captain, int score, Outcome& outcome) {
    PassiveSkillState& own = captain.leaderSkill;
    if (!captain.parameter.isLeader || own.awakenCount > 0) {
        return;
    }
    own.awakenValue = score;
    for (const PassiveEffect& effect :
         battle.evaluators.captains[captain.originalSlotIndex].effects) {
        for (const PassiveCondition& condition : effect.conditions) {
            if (condition.type == PassiveConditionType::Awakened && condition.turns &&
                *condition.turns > 0 && condition.number.holds(score) &&
                doOthersHold(battle, effect, captain)) {
                own.awakenCount = *condition.turns;
                noteActed(&outcome, &captain, SkillKind::Captain);
                refreshBonuses(battle, outcome);
                return;
            }
        }
    }
}

}  // namespace Quest
