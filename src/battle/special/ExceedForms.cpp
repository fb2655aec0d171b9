/*
 * Moves captains with a TransformByExceed effect between their forms as the exceed conditions of
 * those effects begin or cease to hold. formFor only works out the form; changeFormsByExceed
 * stores it in transformLevel, renews the flag that the Form condition of exceed skills reads, and
 * then has the form taken. It has to run before exceed skills are judged, or they would see the
 * flag of the former form.
 */
#include "battle/special/ExceedForms.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"

namespace Quest {
namespace {

// Lies just below the first index, so that the search above it, from now + 1, reaches down to form
// 0.
constexpr int kOwnForm = -1;

// The form that the captain should have now.
int formFor(const Battle& battle, const Actor& captain) {
    // A form's number is its place among the TransformByExceed effects alone, not among all
    // effects.
    std::vector<const PassiveEffect*> forms;
    for (const PassiveEffect& effect :
         battle.evaluators.captains[captain.originalSlotIndex].effects) {
        if (effect.type == static_cast<int>(CaptainEffect::TransformByExceed)) {
            forms.push_back(&effect);
        }
    }
    const int count = static_cast<int>(forms.size());
    const int now = captain.uniqueAbnormalState.transformLevel;
    // With two forms only -1, 0 and 1 are handled. Any other level stays as it is, which also
    // keeps forms[now] within bounds.
    if (now < kOwnForm || now >= count) {
        return now;
    }
    const auto holds = [&](int form) { return areMet(battle, forms[form]->exceed, true); };
    const auto highest = [&](int first, int last, int otherwise) {
        for (int form = first; form >= last; --form) {
            if (holds(form) && conditionsHold(battle, *forms[form], &captain)) {
                return form;
            }
        }
        return otherwise;
    };
    // With three forms and now at 1: while form 1 holds, only 2 is tried, and otherwise he stays.
    // Once it fails, 0 is tried, then his own form. Staying needs the exceed condition alone;
    // entering a form needs conditionsHold as well.
    return now == kOwnForm || holds(now) ? highest(count - 1, now + 1, now)
                                         : highest(now - 1, 0, kOwnForm);
}

// Some exceed skills belong to one form.
bool canExceedIn(const Actor& captain, int form) {
    return std::ranges::any_of(
        captain.exceedSkill().conditions, [form](const SkillCondition& condition) {
            // The argument counts from 1 and forms from 0, so 2 means form 1. Without asked > 0, a
            // 0 would match his own form, as -1 + 1 is 0.
            const int64_t asked = condition.args.integer("leader_skill_index");
            return condition.is(ExceedConditionType::Form) && asked > 0 && asked == form + 1;
        });
}

}  // namespace

void changeFormsByExceed(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        if (!ally.hasCaptainMark() || ally.isBlownAway() || isSilenced(ally) ||
            !has(battle, ally, CaptainEffect::TransformByExceed)) {
            return;
        }
        CharacterForm& own = ally.uniqueAbnormalState;
        const int form = formFor(battle, ally);
        if (form != own.transformLevel) {
            own.transformLevel = form;
            // Only the loss of the permission asks the exceed skill anew; gaining it, or keeping
            // it from one form to the next, doesn't.
            const bool couldExceed =
                std::exchange(own.canExceedFromLeaderSkillTransform, canExceedIn(ally, form));
            if (couldExceed && !own.canExceedFromLeaderSkillTransform) {
                askExceedAnew(ally);
            }
            takeForm(battle, ally, outcome);
        }
    });
}

}  // namespace Quest
