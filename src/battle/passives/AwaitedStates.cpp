/*
 * Marks what captains owe when a state is given or a territory is laid. Both entry points hand a
 * test to the same walk over the captains, which adds the place of each fitting OnState effect to
 * its owner's list and raises his waiting flag. No effect is applied here: the list is read and
 * emptied when the captain answers, by answerState in CaptainAnswers.cpp. Territories are held
 * against effects that name no state.
 */
#include "battle/passives/AwaitedStates.h"

#include <algorithm>

#include "battle/data/Contains.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

bool hasAnyOf(const Arguments& arguments, const char* key, const std::vector<int>& list) {
    const std::vector<int> wanted = arguments.integers(key);
    return std::ranges::any_of(wanted, [&](int code) { return contains(list, code); });
}

// The first restriction that the effect carries decides alone, in the order written here; the ones
// after it aren't looked at. An effect without any fits whatever state was given.
bool fitsState(const PassiveEffect& effect, const AbnormalState& state) {
    const Arguments& arguments = effect.source.args;
    const Bounds numbers = Bounds::comparisons(arguments, "value_");
    if (!effect.health.isEmpty()) {
        const auto fits = [&effect](double number) { return effect.health.holds(number); };
        return !state.coefficients.empty() ? std::ranges::any_of(state.coefficients, fits)
               : state.isByMatch()         ? std::ranges::any_of(state.conditionCoefficients, fits)
                                           : fits(state.coefficient);
    }
    if (!numbers.isEmpty()) {
        return numbers.holds(static_cast<double>(state.value));
    }
    // An empty list in the state fits nothing here, unlike the trademarks and character types
    // below, where it means that the state isn't bound to any.
    if (arguments.has("to")) {
        return hasAnyOf(arguments, "to", state.to);
    }
    if (arguments.has("trademarks")) {
        return state.whom.trademarks.empty() ||
               hasAnyOf(arguments, "trademarks", state.whom.trademarks);
    }
    return !arguments.has("character_types") || state.whom.characterTypes.empty() ||
           hasAnyOf(arguments, "character_types", state.whom.characterTypes);
}

bool fitsTerritory(const PassiveEffect& effect, const Territory& territory) {
    using Kind = Territory::Kind;
    const Arguments& arguments = effect.source.args;
    if (arguments.has("target_territory_type")) {
        const std::vector<int> types = arguments.integers("target_territory_type");
        return territory.type == Kind::CharacterType &&
               std::ranges::any_of(types, [&territory](int index) {
                   return typeOfIndex(index) == territory.characterType;
               });
    }
    if (arguments.has("target_territory_attribute")) {
        return territory.type == Kind::Attribute &&
               hasAnyOf(arguments, "target_territory_attribute",
                        {static_cast<int>(territory.attribute)});
    }
    // Without a type or an attribute the side decides. Any text but these two fits no territory.
    const std::string side = arguments.text("target_territory_other");
    return (side == "ALLY" && territory.type == Kind::AllAllies) ||
           (side == "ENEMY" && territory.type == Kind::Enemy);
}

template <class Fits>
void awaitOnState(Battle& battle, const Fits& fits) {
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        // Who can't act now doesn't wait for it either.
        if (!skill.owner ||
            !acts(battle, skill.owner->originalSlotIndex, CaptainTrigger::OnState)) {
            continue;
        }
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type != static_cast<int>(CaptainEffect::OnState) || !fits(effect)) {
                continue;
            }
            PassiveSkillState& state = skill.owner->leaderSkill;
            std::vector<int>& waiting = state.abnormalStateTriggerIndexes;
            state.abnormalStateActivationWaiting = true;
            // The place is kept once, so two fitting states before the answer still lead to one.
            if (!contains(waiting, effect.place)) {
                waiting.push_back(effect.place);
            }
        }
    }
}

}  // namespace

void awaitState(Battle& battle, StateKind given) {
    const AbnormalState& state = battle.field.status.state(given);
    awaitOnState(battle, [&](const PassiveEffect& effect) {
        // Turn damage that is a duplication also awakes effects that ask for DoubleTurnDamage,
        // though the kind given is TurnDamage.
        const bool isDoubled = given == StateKind::TurnDamage && state.isDuplication &&
                               contains(effect.states, StateKind::DoubleTurnDamage);
        return (means(effect.states, given) || isDoubled) && fitsState(effect, state);
    });
}

void noteTerritory(Battle& battle, const Territory& territory) {
    // Territories are noted under Answered::Territories, too, where noteState lets no captain wait
    // for a state.
    if (battle.memory.answered != ActionMemory::Answered::Nothing) {
        awaitOnState(battle, [&territory](const PassiveEffect& effect) {
            return effect.states.empty() && fitsTerritory(effect, territory);
        });
    }
}

}  // namespace Quest
