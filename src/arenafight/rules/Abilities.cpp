/*
 * Works out what passive abilities do to a blow, to resistance and to health over time. protect
 * and changedByAbilities send a number through the matching effects of one kind and leave the
 * fight as it is; what they changed is noted in the caller's changes. resist and passPeriods alter
 * the fight itself. resist also draws from the fight's random numbers, so the order of targets,
 * abilities and candidates is part of the outcome and must stay the same for a fight to repeat.
 */
#include "arenafight/rules/Abilities.h"

#include <algorithm>

#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Matches.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Triggers.h"

namespace arenafight {
namespace {

constexpr int kHealsInPeriods = 7;
constexpr int kLowersHarm = 9;
constexpr int kRaisesHarm = 10;
constexpr int kRaisesHarmTaken = 18;

bool holdsNow(const FightState& fight, const Effect& effect, const Fighter& owner) {
    return holds(fight, effect, {&owner, owner.team}, TriggerUse::Now);
}

// An attribute outside 1 to 5 becomes 9 and not 0, because 0 would tell through() that the ability
// doesn't match.
int attributeTrait(int attribute) {
    constexpr int kLast = 5;
    constexpr int kUnknown = 9;
    return attribute >= 1 && attribute <= kLast ? attribute : kUnknown;
}

int typeTrait(const Fighter& fighter, const std::vector<int>& types) {
    constexpr int kLast = 8;
    const FighterDescription& self = *fighter.description;
    // The main type goes first if it was asked for, otherwise the match must have come from the
    // second one. Asked for 3, a fighter of types 1 and 3 gives MATCHED_TYPE + 3. Call it only
    // after hasType has agreed.
    const int type = std::ranges::find(types, self.type) != types.end() ? self.type : self.subType;
    return MATCHED_TYPE + (type >= 1 && type <= kLast ? type : 0);
}

// For which trait an ability concerns whom its owner fights; 0 if it doesn't.
int matchedTrait(const FightState& fight, const Effect& effect, const Fighter& other,
                 bool isUnattributed) {
    const Traits& against = effect.against;
    // Harm without an attribute can't be matched by attribute, except by abilities that raise
    // harm.
    const bool asksAttribute = !isUnattributed || effect.kind == kRaisesHarm;
    // Attribute, type and tag are asked in this order, and the first match names the trait.
    // Captains skip all three and can only be matched by group.
    if (!other.isCaptain) {
        if (asksAttribute && hasAttribute(other, against.attributes)) {
            return attributeTrait(other.description->attribute);
        }
        if (hasType(other, against.types)) {
            return typeTrait(other, against.types);
        }
        if (hasTag(other, against.tags)) {
            return MATCHED_TAG;
        }
    }
    return effect.kind == kRaisesHarmTaken && isOfGroup(fight, other, against.groups)
               ? MATCHED_GROUP
               : 0;
}

// Passes a factor through all abilities of a kind, and tells for what the first of them acted.
template <class Change>
float through(const FightState& fight, const Fighter& owner, const Fighter& other, int kind,
              bool isUnattributed, float factor, int& trait, Change&& change) {
    // Factors build on each other: shares of 0.5 and 0.2 taken off 1 leave 0.5 and then 0.4. The
    // trait must be 0 at the start, as only the first match writes it.
    for (const auto& ability : owner.abilities) {
        for (const Effect& effect : ability->effects) {
            const int matched = effect.kind == kind && holdsNow(fight, effect, owner)
                                    ? matchedTrait(fight, effect, other, isUnattributed)
                                    : 0;
            if (matched != 0) {
                trait = trait != 0 ? trait : matched;
                factor = change(factor, effect.coefficient);
            }
        }
    }
    return factor;
}

// Out of range means no effect at all, not the nearest limit: 1.5 gives 0. So one minus a share
// never falls below 0.
float shareOf(float coefficient) {
    return coefficient >= 0 && coefficient <= 1 ? coefficient : 0;
}

// A coefficient below 1 can't lower the factor here.
float raised(float factor, float coefficient) {
    return std::max(1.0f, coefficient) * factor;
}

// The chance goes by the owner's health if the ability says so.
float resistanceOf(const Effect& effect, const Fighter& owner) {
    const float weak = effect.rateWhenWeak;
    const float healthy = effect.rateWhenHealthy;
    if (weak <= 0 && healthy <= 0) {
        return effect.rate.value_or(0);
    }
    // Also keeps the division below from a divisor of 0 when the greatest health is 1.
    if (owner.health <= 1) {
        return weak;
    }
    // Counted from the last point: with 51 of 101 health the share is 50 / 100, so chances of 0.8
    // when weak and 0.2 when healthy give 0.5.
    const float share =
        static_cast<float>(owner.health - 1) / static_cast<float>(owner.greatestHealth - 1);
    return weak + (healthy - weak) * share;
}

// Everybody whom the effect touches draws, also after a success.
bool drawResistance(FightState& fight, const Fighter& owner, const Effect& effect) {
    const float chance = resistanceOf(effect, owner);
    bool wins = false;
    for (const FighterId id : candidatesFor(fight, {&owner}, effect)) {
        // The draw comes last, so those off the field or fallen use up no random number.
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
        if (fight.isOnField(id) && !fight[id].hasFallen() && !fight[id].isHeld) {
            heal(fight, fight[id], effect.value, NOBODY);
        }
    }
}

}  // namespace

float protect(const FightState& fight, const Fighter& attacker, const Fighter& target,
              Protection protection, float factor, bool isUnattributed, int& changes) {
    int trait = 0;
    // The target owns the abilities and the attacker is whom they are matched against. A factor of
    // 0.8 with a share of 0.25 becomes 0.6.
    const float left =
        through(fight, target, attacker, static_cast<int>(protection), isUnattributed, factor,
                trait, [](float x, float c) { return std::max(0.0f, x - x * shareOf(c)); });
    if (left < factor) {
        noteChange(changes, HARM_REDUCED, trait);
    }
    return left;
}

int changedByAbilities(const FightState& fight, const Fighter& attacker, const Fighter& target,
                       int harm, bool isUnattributed, int& changes) {
    constexpr float kNearlyOne = 0.000000119f;
    int lowered = 0;
    int heightened = 0;
    int taken = 0;
    // Reduction and reception belong to the target, enhancement to the attacker, hence the swapped
    // arguments.
    const float reduction = through(fight, target, attacker, kLowersHarm, isUnattributed, 1,
                                    lowered, [](float x, float c) { return (1 - shareOf(c)) * x; });
    const float enhancement =
        through(fight, attacker, target, kRaisesHarm, isUnattributed, 1, heightened, raised);
    const float reception =
        through(fight, target, attacker, kRaisesHarmTaken, isUnattributed, 1, taken, raised);
    if (reduction < 1) {
        noteChange(changes, HARM_REDUCED, lowered);
    }
    if (enhancement > 1) {
        noteChange(changes, HARM_RAISED, heightened);
    }
    if (reception > 1) {
        noteChange(changes, HARM_TAKEN_RAISED, taken);
    }
    // For example 0.5 * (1.5 * 1.2) = 0.9. The grouping matters, as floats round after each
    // product.
    const float factor = reduction * (enhancement * reception);
    // A product that misses 1 only by rounding, as 0.99999994, counts as 1, so that it doesn't
    // cost a point of harm when cut.
    const bool isOne = std::abs(factor - 1) < kNearlyOne;
    return std::max(0, cut((isOne ? 1 : factor) * static_cast<float>(harm)));
}

void resist(FightState& fight, const FighterList& targets, int abilityKind) {
    // The marks tell of the latest call only, so they have to be read before the next one.
    fight.eachOnField([](Fighter& fighter) { fighter.hasResisted = false; });
    for (const FighterId id : targets) {
        const Fighter& owner = fight[id];
        for (const auto& ability : owner.abilities) {
            for (const Effect& effect : ability->effects) {
                if (effect.kind == abilityKind && holdsNow(fight, effect, owner) &&
                    drawResistance(fight, owner, effect)) {
                    // Ends this ability alone; the owner's next ability still draws.
                    break;
                }
            }
        }
    }
}

void passPeriods(FightState& fight, Fighter& fighter) {
    for (size_t i = 0; i < fighter.abilities.size(); ++i) {
        const Skill& ability = *fighter.abilities[i];
        // The counter moves only for abilities with an interval. With an interval of 3 the third
        // call acts. Periods and abilities share their index.
        if (ability.interval <= 0 || ++fighter.periods[i] < ability.interval) {
            continue;
        }
        // Starts anew even if no condition holds now: the turn is then lost, not put off.
        fighter.periods[i] = 0;
        for (const Effect& effect : ability.effects) {
            if (holdsNow(fight, effect, fighter)) {
                healInPeriod(fight, fighter, effect);
            }
        }
    }
}

}  // namespace arenafight
