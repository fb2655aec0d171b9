/*
 * Puts allies into the form in which they begin the battle. The condition is read from JSON kept
 * with the deck member, its turns are written into the ally's form state, and takeForm does the
 * actual change. One call handles either those who are seen to change or the others, so two calls
 * cover both.
 */
#include "battle/rules/FirstForms.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Arguments.h"
#include "battle/rules/Forms.h"
#include "framework/json/JsonTree.h"

namespace Quest {

std::optional<FirstForm> firstFormOf(const Battle& battle, const Actor& ally) {
    const std::vector<CharacterRecord>& members = battle.quest.allyDeck.members;
    const auto place = static_cast<size_t>(ally.originalSlotIndex);
    // A negative slot turns into a huge number in the cast and fails the same check.
    if (place >= members.size() || !members[place].useTransformCondition) {
        return std::nullopt;
    }
    const JsonTree condition(members[place].transformConditionJson);
    Arguments arguments;
    arguments.read(condition);
    // Negative turns become 0 and fractions are cut off, so 2.5 gives 2. A form of 0 turns is
    // still returned, but takeFirstForms passes it over.
    return FirstForm{static_cast<int>(std::max(0.0, arguments.number("transform_turn"))),
                     arguments.integer("is_appearance_transform") != 0,
                     arguments.text("transform_animation")};
}

bool takeFirstForms(Battle& battle, bool areSeen, Outcome& outcome) {
    bool hasAny = false;
    battle.field.allies.each([&](Actor& ally) {
        const std::optional<FirstForm> first = firstFormOf(battle, ally);
        if (first && first->isSeen == areSeen && first->turns > 0) {
            CharacterForm& form = ally.uniqueAbnormalState;
            // The turns must be set before takeForm, which picks the record by them.
            form.transformTurns = first->turns;
            form.transformTurnsShown = true;
            form.transformKeepsLook = !areSeen;
            takeForm(battle, ally, outcome,
                     areSeen ? orders::ChangeSign::Usual : orders::ChangeSign::Unseen);
            hasAny = true;
        }
    });
    return hasAny;
}

}  // namespace Quest
