/*
 * Turns the score of a captain's tapping into a number of turns for which he is awoken. The first
 * effect that has such turns and whose conditions hold decides; then the bonuses are worked out
 * anew with the count already set.
 */
#include "battle/passives/Awakening.h"

#include <algorithm>

#include "battle/passives/Bonuses.h"
#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

// The score has to fit, and so has all else that the effect asks for; or one of it is enough.
bool isAwoken(const Battle& battle, const PassiveEffect& effect, const Actor& captain,
              bool isScored) {
    // The score's result for the condition under way stands for each Awakened condition of the
    // effect; others are looked up in the battle.
    const auto holds = [&](const PassiveCondition& condition) {
        return condition.type == PassiveConditionType::Awakened
                   ? isScored
                   : conditionHolds(battle, condition, &captain);
    };
    return effect.needsOneCondition ? std::ranges::any_of(effect.conditions, holds)
                                    : std::ranges::all_of(effect.conditions, holds);
}

}  // namespace

void awaken(Battle& battle, Actor& captain, int score, Outcome& outcome) {
    PassiveSkillState& own = captain.leaderSkill;
    // While turns are left, another score changes nothing, not even awakenValue.
    if (!captain.parameter.isLeader || own.awakenCount > 0) {
        return;
    }
    own.awakenValue = score;
    for (const PassiveEffect& effect :
         battle.evaluators.captains[captain.originalSlotIndex].effects) {
        for (const PassiveCondition& condition : effect.conditions) {
            if (condition.type == PassiveConditionType::Awakened && condition.turns &&
                *condition.turns > 0 &&
                isAwoken(battle, effect, captain, condition.number.holds(score))) {
                own.awakenCount = *condition.turns;
                noteActed(&outcome, &captain, SkillKind::Captain);
                refreshBonuses(battle, outcome);
                return;
            }
        }
    }
}

}  // namespace Quest
