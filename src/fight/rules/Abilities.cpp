/*
 * Works out what the lasting abilities of fighters do to harm, resistance and healing. For a hit,
 * protect() and changedByAbilities() pass a factor through through(), which picks the effects of
 * one kind that hold now and concern the other fighter. resist() lets the abilities of the targets
 * draw chances and leaves the outcome in hasResisted. passPeriods() counts up the intervals of one
 * fighter's abilities and heals when one is full.
 */
#include "fight/rules/Abilities.h"

#include <algorithm>

#include "fight/rules/Cut.h"
#include "fight/rules/Health.h"
#include "fight/rules/Matches.h"
#include "fight/rules/Targets.h"
#include "fight/rules/Triggers.h"

namespace arena {
namespace {

// These are matched against Effect::kind. protect() needs none of them, as it takes the number of
// its Protection as the kind.
constexpr int kHealsInPeriods = 7;
constexpr int kLowersHarm = 9;
constexpr int kRaisesHarm = 10;
constexpr int kRaisesHarmTaken = 18;

bool holdsNow(const FightState& fight, const Effect& effect, const Fighter& owner) {
    return holds(fight, effect, {&owner, owner.team}, TriggerUse::Now);
}

// Whether an ability concerns whom its owner fights.
bool isAgainst(const FightState& fight, const Effect& effect, const Fighter& other,
               bool isUnattributed) {
    // Attributes, types and tags never match a captain. If the harm is unattributed, attributes
    // count only for kRaisesHarm, while types and tags still count.
    const Traits& against = effect.against;
    if (!other.isCaptain && (((!isUnattributed || effect.kind == kRaisesHarm) &&
                              hasAttribute(other, against.attributes)) ||
                             hasType(other, against.types) || hasTag(other, against.tags))) {
        return true;
    }
    // Groups are looked at for this one kind alone, and here a captain can match too.
    return effect.kind == kRaisesHarmTaken && isOfGroup(fight, other, against.groups);
}

// Passes a factor through all abilities of a kind.
template <class Change>
float through(const FightState& fight, const Fighter& owner, const Fighter& other, int kind,
              bool isUnattributed, float factor, Change&& change) {
    // Each matching effect gets the result of the one before, so several of them add up by
    // multiplication and not by sum.
    for (const auto& ability : owner.abilities) {
        for (const Effect& effect : ability->effects) {
            if (effect.kind == kind && holdsNow(fight, effect, owner) &&
                isAgainst(fight, effect, other, isUnattributed)) {
                factor = change(factor, effect.coefficient);
            }
        }
    }
    return factor;
}

// A coefficient outside 0 to 1 counts as no share at all, so a bad value can't turn a reduction
// into a gain.
float shareOf(float coefficient) {
    return coefficient >= 0 && coefficient <= 1 ? coefficient : 0;
}

// A coefficient below 1 leaves the factor as it is; raising never lowers.
float raised(float factor, float coefficient) {
    return std::max(1.0f, coefficient) * factor;
}

// The chance goes by the owner's health if the ability says so.
float resistanceOf(const Effect& effect, const Fighter& owner) {
    const float weak = effect.rateWhenWeak;
    const float healthy = effect.rateWhenHealthy;
    // Without a rate for either state of health the fixed rate counts, or 0 if there is none.
    if (weak <= 0 && healthy <= 0) {
        return effect.rate.value_or(0);
    }
    // This also keeps a fighter whose greatest health is 1 from a division by zero below.
    if (owner.health <= 1) {
        return weak;
    }
    // Health 1 gives the weak rate and full health the healthy one. With 0.2 and 0.6, health 51 of
    // 101 is a share of 0.5 and a chance of 0.4.
    const float share =
        static_cast<float>(owner.health - 1) / static_cast<float>(owner.greatestHealth - 1);
    return weak + (healthy - weak) * share;
}

// Everybody whom the effect touches draws, also after a success.
bool isResisted(FightState& fight, const Fighter& owner, const Effect& effect) {
    const float chance = resistanceOf(effect, owner);
    bool wins = false;
    for (const FighterId id : candidatesFor(fight, {&owner}, effect)) {
        // The chance is drawn last, so whoever is off the field or has fallen uses up no draw.
        // Another order would shift all later draws of the fight.
        if (fight.isOnField(id) && !fight[id].hasFallen() && fight.random.happens(chance)) {
            fight[id].hasResisted = true;
            wins = true;
        }
    }
    return wins;
}

void healInPeriod(FightState& fight, const Fighter& owner, const Effect& effect) {
    if (effect.kind != kHealsInPeriods || effect.value <= 0) {
        return;
    }
    for (const FighterId id : candidatesFor(fight, {&owner}, effect)) {
        // Whoever is held misses this healing, and it isn't made up for later.
        if (fight.isOnField(id) && !fight[id].hasFallen() && !fight[id].isHeld) {
            heal(fight, fight[id], effect.value, NOBODY);
        }
    }
}

}  // namespace

float protect(const FightState& fight, const Fighter& attacker, const Fighter& target,
              Protection protection, float factor, bool isUnattributed) {
    // The target owns the abilities and the attacker is whom they must concern. Shares of 0.25 and
    // 0.5 take a factor of 1 to 0.75 and then to 0.375.
    return through(fight, target, attacker, static_cast<int>(protection), isUnattributed, factor,
                   [](float x, float c) { return std::max(0.0f, x - x * shareOf(c)); });
}

int changedByAbilities(const FightState& fight, const Fighter& attacker, const Fighter& target,
                       int harm, bool isUnattributed, int& changes) {
    constexpr float kNearlyOne = 0.000000119f;
    const float reduction = through(fight, target, attacker, kLowersHarm, isUnattributed, 1,
                                    [](float x, float c) { return (1 - shareOf(c)) * x; });
    // This one goes by the attacker's abilities, the other two by the target's.
    const float enhancement =
        through(fight, attacker, target, kRaisesHarm, isUnattributed, 1, raised);
    const float reception =
        through(fight, target, attacker, kRaisesHarmTaken, isUnattributed, 1, raised);
    // Flags that the caller has set already stay. Both can be set though the harm is the same in
    // the end, as with 0.5 and 2.
    changes |=
        (reduction < 1 ? HARM_REDUCED : 0) | (enhancement > 1 || reception > 1 ? HARM_RAISED : 0);
    // A reduction of 0.75 with raises of 1.5 and 2 makes 2.25, so a harm of 200 becomes 450.
    const float factor = reduction * (enhancement * reception);
    // A product that rounding left just below 1 counts as 1, so that cut() gets the harm
    // unchanged.
    const bool isOne = std::abs(factor - 1) < kNearlyOne;
    return std::max(0, cut((isOne ? 1 : factor) * static_cast<float>(harm)));
}

void resist(FightState& fight, const FighterList& targets, int abilityKind) {
    // Everybody is cleared, not just the targets, because an ability can mark others than its
    // owner.
    fight.eachOnField([](Fighter& fighter) { fighter.hasResisted = false; });
    for (const FighterId id : targets) {
        const Fighter& owner = fight[id];
        for (const auto& ability : owner.abilities) {
            for (const Effect& effect : ability->effects) {
                if (effect.kind == abilityKind && holdsNow(fight, effect, owner) &&
                    isResisted(fight, owner, effect)) {
                    // Ends this ability only; the owner's next ability draws again.
                    break;
                }
            }
        }
    }
}

void passPeriods(FightState& fight, Fighter& fighter) {
    for (size_t i = 0; i < fighter.abilities.size(); ++i) {
        const Skill& ability = *fighter.abilities[i];
        // The count goes up only for abilities with an interval. With an interval of 3, every
        // third call gets past this line.
        if (ability.interval <= 0 || ++fighter.periods[i] < ability.interval) {
            continue;
        }
        // The period starts anew even if no effect holds now, so a missed one isn't saved up.
        fighter.periods[i] = 0;
        for (const Effect& effect : ability.effects) {
            if (holdsNow(fight, effect, fighter)) {
                healInPeriod(fight, fighter, effect);
            }
        }
    }
}

}  // namespace arena
