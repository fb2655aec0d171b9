/*
 * Decides how much an attacker's attribute counts against a target's. The plain relation between
 * two attributes is 1, 0 or -1. The overload that takes the battle first asks whether the
 * attacker's attribute counts, then whether he is good against everything, and only then compares
 * the two. For allies the factor grows from that relation, from who exceeds, from a state's bonus
 * and from what states and captains add; any other attacker gets the plain 2, 1 or 0.5.
 */
#include "battle/rules/Attributes.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

constexpr float kGood = 2;
constexpr float kBad = 0.5f;

// By whether attacker and target exceed: a good attribute, a bad one, and one that is neither.
struct Factors {
    float good;
    float bad;
};
// Who exceeds alone strikes with 2.5 or 0.75, and against a target who exceeds alone it is 1.5 or
// 0.25. When both or neither do, the usual 2 and 0.5 hold.
constexpr Factors factorsOf(bool attackerExceeds, bool targetExceeds) {
    if (attackerExceeds) {
        return targetExceeds ? Factors{kGood, kBad} : Factors{2.5f, 0.75f};
    }
    return targetExceeds ? Factors{1.5f, 0.25f} : Factors{kGood, kBad};
}

// What a state adds to the factors of an attacker who exceeds: good, neutral, bad.
std::array<float, 3> exceedBonus(const BattleField& field, const Actor& attacker) {
    constexpr StateKind kState = StateKind::AttributeAndTypePlus;
    const AbnormalState& state = field.status.state(kState);
    std::array<float, 3> bonus{};
    // The state must lie on the attacker and also name the attribute he has in force; otherwise
    // all three stay 0.
    if (isUnder(field, attacker, kState) &&
        contains(state.whom.trademarks, attacker.attributeInForce())) {
        // A list shorter than three leaves the rest at 0, and a longer one is cut off.
        std::copy_n(state.plusAttribute.begin(), std::min(state.plusAttribute.size(), bonus.size()),
                    bonus.begin());
    }
    return bonus;
}

// The second source is asked only when the first says no, and it never gets the outcome.
bool isAlwaysGood(const Battle& battle, const Actor& attacker, Outcome* outcome = nullptr) {
    return influencesAll(battle, attacker, outcome) || boostInfluencesAll(battle, attacker);
}

}  // namespace

Attribute strongerThan(Attribute attribute) {
    switch (attribute) {
    case Attribute::Power: return Attribute::Speed;
    case Attribute::Technical: return Attribute::Power;
    case Attribute::Speed: return Attribute::Technical;
    case Attribute::Heart: return Attribute::Intellect;
    case Attribute::Intellect: return Attribute::Heart;
    default: return Attribute::None;
    }
}

const char* colourOf(Attribute attribute) {
    constexpr const char* kColours[]{"", "red", "green", "blue", "yellow", "purple"};
    const auto index = static_cast<size_t>(attribute);
    return index < std::size(kColours) ? kColours[index] : "";
}

int relation(Attribute attribute, Attribute other) {
    // Needed before the comparison: strongerThan(None) is None, so two characters without an
    // attribute would otherwise count as good.
    if (attribute == Attribute::None || other == Attribute::None) {
        return 0;
    }
    // Heart and intellect pass both tests. The first one wins, so each gets 1 against the other
    // and never -1.
    return strongerThan(other) == attribute ? 1 : strongerThan(attribute) == other ? -1 : 0;
}

float attributeFactor(Attribute attribute, Attribute other) {
    const int result = relation(attribute, other);
    return result > 0 ? kGood : result < 0 ? kBad : 1;
}

bool isExceeding(const BattleField& field, const Actor& actor) {
    // Allies share one list of exceeding attributes; anybody else needs his own skill active and
    // his own list.
    if (actor.team == Team::Allies) {
        return contains(field.status.exceedAttributes, actor.attributeInForce());
    }
    return actor.exceedSkill().exceedSkillStatus == ExceedStatus::Active &&
           contains(actor.enemyAI.effectiveExceedAttributes, actor.attributeInForce());
}

bool isWithoutAttribute(const BattleField& field, const Actor& actor) {
    return isUnder(field, actor, StateKind::NoAttributeInfluence);
}

int relation(const Battle& battle, const Actor& attacker, const Actor& target, Outcome* outcome) {
    if (isWithoutAttribute(battle.field, attacker)) {
        return 0;
    }
    return isAlwaysGood(battle, attacker, outcome)
               ? 1
               : relation(attacker.attributeInForce(), target.attributeInForce());
}

float attributeFactor(const Battle& battle, const Actor& attacker, const Actor& target,
                      Outcome* outcome) {
    const BattleField& field = battle.field;
    if (attacker.team != Team::Allies) {
        return attributeFactor(attacker.attributeInForce(), target.attributeInForce());
    }
    const int result = relation(battle, attacker, target, outcome);
    const bool exceeds = isExceeding(field, attacker);
    // A neutral hit stops here at 1, unless the attacker exceeds: then the neutral bonus may still
    // lift it.
    if (isWithoutAttribute(field, attacker) || (result == 0 && !exceeds)) {
        return 1;
    }
    const bool targetExceeds = isExceeding(field, target);
    const Factors factors = factorsOf(exceeds, targetExceeds);
    float factor = result > 0 ? factors.good : result < 0 ? factors.bad : 1;
    if (exceeds && !(targetExceeds && isAlwaysGood(battle, attacker))) {
        const auto [good, neutral, bad] = exceedBonus(field, attacker);
        factor += result > 0 ? good : result < 0 ? bad : neutral;
    }
    const float byStates = stateAttributeInfluence(field, attacker);
    // At exactly 1 the influence isn't used below, so nothing about it goes to the outcome.
    const float byCaptains = attributeInfluence(battle, attacker, factor == 1 ? nullptr : outcome);
    // Influence always works for the attacker. With 1.5 from states and 1.2 from captains, 2
    // becomes 3.6, while 0.5 is divided and sinks to about 0.28.
    return factor > 1   ? factor * byStates * byCaptains
           : factor < 1 ? factor / byStates / byCaptains
                        : 1;
}

bool strikesWeakness(const Battle& battle, const Actor& attacker, const Actor& target) {
    return !isWithoutAttribute(battle.field, attacker) &&
           (relation(battle, attacker, target) > 0 || hitsWeakType(battle.field, attacker, target));
}

}  // namespace Quest
