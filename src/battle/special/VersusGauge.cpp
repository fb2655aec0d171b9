/*
 * Fills the versus gauges of allies when something happens that their skills' conditions name, and
 * runs used skills down until the users change back. An event adds at most 1 to an ally's gauge,
 * even when several of his conditions match. Allies who are blown away neither gain nor cool down.
 */
#include "battle/special/VersusGauge.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Slots.h"

namespace Quest {
namespace {

bool hasUsed(const Actor& source, const SkillCondition& condition) {
    // Codes are read with the attribute of whoever used the slot, not of the gauge's owner.
    return std::ranges::any_of(condition.args.integers("slots"), [&](int code) {
        return slotOf(code, source.attributeInForce()) == usedSlot(source);
    });
}

bool counts(const Battle& battle, const Actor& ally, VersusEvent event, const Actor* source) {
    const auto isMet = [&](const SkillCondition& condition) {
        // Without a source the event concerns everybody. The mere presence of is_contain_others
        // lets fellows' deeds count.
        const bool isOwn = !source || source == &ally || condition.args.has("is_contain_others");
        if (condition.type != static_cast<int>(event) || !isOwn) {
            return false;
        }
        return event == VersusEvent::TurnPassed ? battle.progress.battleTurns > 0
               : event == VersusEvent::SlotUsed ? source && hasUsed(*source, condition)
                                                : true;
    };
    return ally.hasVersusSkill && !ally.isBlownAway() &&
           std::ranges::any_of(ally.versusSkill.conditions, isMet);
}

}  // namespace

void fillVersusGauges(Battle& battle, VersusEvent event, const Actor* source) {
    battle.field.allies.each([&](Actor& ally) {
        if (counts(battle, ally, event, source)) {
            ally.versusSkill.add(1);
        }
    });
}

void drainVersusGauges(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        if (ally.versusSkill.isCooling() && !ally.isBlownAway()) {
            ally.versusSkill.coolDown();
            // Asked again after the step, so the form changes once, on the very step that ends the
            // cooling.
            if (!ally.versusSkill.isCooling()) {
                takeVersusForm(battle, ally, outcome);
            }
        }
    });
}

}  // namespace Quest
