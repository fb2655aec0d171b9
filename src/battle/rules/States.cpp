/*
 * Decides whom a state, a skill effect or a passive skill touches, and which types characters
 * count as meanwhile. Callers hand in criteria and a character; matches and reaches turn these
 * into a row of restrictions, each absent, met or unmet, and join them by all or by any. The state
 * checks build on that: affects asks whom a state touches, isUnder also whether it is in force,
 * coefficientFor what it is worth. Types are looked up through typeInForce, so a type that a state
 * has given counts in the criteria too. Nothing here changes the field or a character.
 */
#include "battle/rules/States.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/Slots.h"
#include "data/character/CharacterGroups.h"
#include "framework/json/JsonText.h"

namespace Quest {

namespace {

// A range is the lowest and the highest value, both included: with [10, 20] a cost of 20 passes
// and 21 doesn't. A list of another length is no restriction, so an empty one lets everybody
// through.
bool isWithin(const std::vector<int>& range, int value) {
    return range.size() != 2 || (range[0] <= value && value <= range[1]);
}

// Goes by column and row, not by identity, so two objects on the same place count as one. A
// missing captain or user stands with nobody.
bool standsWith(const Actor* other, const Actor& actor) {
    return other && other->transform.column == actor.transform.column &&
           other->transform.row == actor.transform.row;
}

// A restriction that there is or isn't, and whether it holds.
struct Restriction {
    bool isThere;
    // Worked out even where there is no restriction, so it must be read together with isThere.
    bool holds;
};

// A friend who is meant and isn't there is nobody, not everybody.
Restriction byPlace(const BattleField& field, const Criteria& criteria, const Actor& actor,
                    const Actor* user) {
    // A missing captain or user becomes null and is no restriction, whereas isFriend is one by
    // itself: with it alone and no friend captain, the result is there but doesn't hold. Where
    // several are asked for, one fitting place is enough.
    const Actor* const captain = criteria.isLeader ? field.captain() : nullptr;
    const Actor* const self = criteria.targetSelf ? user : nullptr;
    return {!criteria.positions.empty() || captain || criteria.isFriend || self,
            standsAt(criteria.positions, actor) || standsWith(captain, actor) ||
                standsWith(self, actor) ||
                (criteria.isFriend && standsWith(field.friendCaptain(), actor))};
}

bool isOfGroup(const std::vector<int>& groups, const Actor& actor) {
    // While toyTurns runs, the groups of the forms don't count and only the character's own group
    // can fit.
    const bool hasForms = actor.uniqueAbnormalState.toyTurns <= 0;
    return std::ranges::any_of(groups, [&actor, hasForms](int group) {
        const auto isIt = [group](int own) { return CharacterGroups::isIdentical(own, group); };
        return isIt(actor.parameter.characterGroupId) ||
               (hasForms && std::ranges::any_of(actor.formGroupIds, isIt));
    });
}

bool hasTags(const Criteria& criteria, const Actor& actor) {
    return carriesTags(actor.parameter.characterTags, criteria.characterTags,
                       criteria.needsAllTags);
}

bool holdsSlot(const BattleField& field, const std::vector<int>& codes, const Actor& actor) {
    // Whoever has his slot disabled holds none, whatever chanceSlot still says.
    return actor.abnormalState.slotDisabledTurns <= 0 &&
           namesSlot(field, codes, actor.status.chanceSlot, actor);
}

// States whose strength depends on whether type and attribute match.
bool hasFourStrengths(const AbnormalState& state) {
    switch (state.abnormalState) {
    case StateKind::AttackUp:
    case StateKind::SlotFactorUp:
    case StateKind::AttributeInfluence:
    case StateKind::SecondAttackUp:
    case StateKind::SecondAttributeInfluence:
    case StateKind::SecondSlotFactorUp: return state.isByMatch();
    default: return false;
    }
}

// The list is ordered by match: place 0 when type and attribute fit, 1 when only the attribute
// does, 2 when only the type does, 3 when neither does. With [2, 1.5, 1.2], a fitting type with
// another attribute gives 0 + 2, so 1.2; place 3 is past the end and gives 0, which callers read
// as not touched.
double strengthFor(const BattleField& field, const Criteria& whom,
                   const std::vector<double>& strengths, const Actor& actor) {
    const size_t place = (isOfType(field, actor, whom.characterTypes) ? 0 : 1) +
                         (contains(whom.trademarks, actor.attributeInForce()) ? 0 : 2);
    return place < strengths.size() ? strengths[place] : 0;
}

double strengthFor(const BattleField& field, const AbnormalState& state, const Actor& actor) {
    return strengthFor(field, state.whom, state.conditionCoefficients, actor);
}

// One of a character's two types, with what a state says about it.
struct TypeSide {
    CharacterType own;
    // The types that may change; empty means any. It refers to the list in the state, so a side
    // must not outlive that state.
    const std::vector<int>& from;
    // The number of the new type, 0 for none.
    int gained;
};

// Looks at one side but needs the other, because a character must not end up with the same type
// twice through the change. Each side is asked by itself, and both answers have to agree.
bool givesType(const TypeSide& side, const TypeSide& other, bool isCombined) {
    const auto is = [](CharacterType type, int number) { return static_cast<int>(type) == number; };
    if (side.gained == 0 || is(side.own, side.gained)) {
        return false;
    }
    // The other side has this type already and keeps it, either because it gains nothing or
    // because its own type isn't among those that may change. If it changes as well, a swap is
    // possible: types 1 and 2 with gains 2 and 1 become 2 and 1.
    if (is(other.own, side.gained) &&
        (other.gained == 0 || (!other.from.empty() && !contains(other.from, other.own)))) {
        return false;
    }
    // A combined party has files for the first types only.
    constexpr int kFirstUncombined = 5;
    // In a combined party a gain of 5 or more is refused, so the other side then keeps its type.
    // With types 1 and 2 and gains 2 and 6, the second stays 2, and the first must stay 1 to avoid
    // having 2 twice.
    const bool fitsCombined = side.gained < kFirstUncombined &&
                              !(other.gained >= kFirstUncombined && is(other.own, side.gained));
    return (side.from.empty() || contains(side.from, side.own)) && (!isCombined || fitsCombined);
}

// States that give types mean the party alone.
CharacterType typeInForce(const BattleField& field, const Actor& actor, bool isMain) {
    const CharacterParameter& parameter = actor.parameter;
    const CharacterType own = isMain ? parameter.characterType : parameter.subCharacterType;
    // Enemies, characters without a main type and those with a type beyond Strong keep what they
    // have. A missing second type is never filled by a state.
    const bool hasTypes = actor.team != Team::Enemies && typeIndex(parameter.characterType) != 0 &&
                          parameter.characterType <= CharacterType::Strong &&
                          parameter.subCharacterType <= CharacterType::Strong &&
                          (isMain || own != CharacterType::None);
    // The order counts: the first of the two states that gives this side a type wins. Both are
    // measured against the character's original types, not against what the other state would make
    // of them.
    for (const StateKind kind : {StateKind::GainedTypes, StateKind::EnemyGainedTypes}) {
        const AbnormalState& state = field.status.state(kind);
        const TypeSide main{parameter.characterType, state.mainFrom, state.mainTo};
        const TypeSide sub{parameter.subCharacterType, state.subFrom, state.subTo};
        const TypeSide& side = isMain ? main : sub;
        if (hasTypes && state.turn > 0 &&
            givesType(side, isMain ? sub : main, field.isCombined())) {
            return static_cast<CharacterType>(side.gained);
        }
    }
    return own;
}

}  // namespace

// This goes through isUnder and matches, which don't look at the slots of criteria. So namesSlot,
// and reaches through it, can call it without running in a circle.
bool isDisfavoured(const BattleField& field, const Actor& actor, Slot slot) {
    const AbnormalState& state = field.status.state(StateKind::SlotFavour);
    return state.value < 0 && actor.team == Team::Allies &&
           listsSlot(state.slots, slot, actor.attributeInForce()) &&
           isUnder(field, actor, StateKind::SlotFavour);
}

bool namesSlot(const BattleField& field, const std::vector<int>& codes, Slot slot,
               const Actor& actor) {
    return listsSlot(codes, slot, actor.attributeInForce()) ||
           (contains(codes, STRONGER_SLOT_CODE) && isDisfavoured(field, actor, slot));
}

bool isOfType(const BattleField& field, const Actor& actor, const std::vector<int>& types) {
    return contains(types, typeInForce(field, actor)) ||
           contains(types, subTypeInForce(field, actor));
}

// Reads the list as column, row, column, row: [2, 1, 3, 1] names two places. A single number left
// over at the end is ignored.
bool standsAt(std::span<const int> positions, const Actor& actor) {
    for (size_t i = 0; i + 1 < positions.size(); i += 2) {
        if (positions[i] == actor.transform.column && positions[i + 1] == actor.transform.row) {
            return true;
        }
    }
    return false;
}

CharacterType typeInForce(const BattleField& field, const Actor& actor) {
    return typeInForce(field, actor, true);
}

CharacterType subTypeInForce(const BattleField& field, const Actor& actor) {
    return typeInForce(field, actor, false);
}

// Writes column and row in turn, the same pairs that standsAt reads.
std::string positionsOf(const std::vector<const Actor*>& actors) {
    if (actors.empty()) {
        return "[0,0]";
    }
    std::vector<int> places;
    for (const Actor* const actor : actors) {
        places.insert(places.end(), {actor->transform.column, actor->transform.row});
    }
    return rizud::alt_json::writeIds(places);
}

// Joined by all, absent restrictions are passed over, so empty criteria touch everybody. Joined by
// any, one must be there and hold, so empty criteria touch nobody; cost and rarity aren't looked
// at then.
bool matches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* user) {
    const Restriction restrictions[] = {
        {!criteria.characterTypes.empty(), isOfType(field, actor, criteria.characterTypes)},
        {!criteria.trademarks.empty(), contains(criteria.trademarks, actor.attributeInForce())},
        byPlace(field, criteria, actor, user),
        {!criteria.characterGroups.empty(), isOfGroup(criteria.characterGroups, actor)},
        {!criteria.characterTags.empty(), hasTags(criteria, actor)},
    };
    if (criteria.isEvaluateOr) {
        return std::ranges::any_of(restrictions, [](const Restriction& restriction) {
            return restriction.isThere && restriction.holds;
        });
    }
    return isWithin(criteria.characterCosts, actor.parameter.cost) &&
           isWithin(criteria.characterRarities, actor.parameter.rarity) &&
           std::ranges::all_of(restrictions, [](const Restriction& restriction) {
               return !restriction.isThere || restriction.holds;
           });
}

// With a list of strengths, the strength alone decides: places, groups and tags of the criteria
// aren't asked. Any strength but 0 will do, also that for characters who match in nothing.
bool isMeant(const BattleField& field, const SkillEffect& effect, const Actor& target,
             const Actor& user) {
    constexpr const char* kStrengths = "condition_coefficient";
    const Criteria& whom = effect.args.criteria();
    const bool hasStrengths =
        (effect.is(EffectType::AttackUp) || effect.is(EffectType::SlotFactorUp) ||
         effect.is(EffectType::AttributeInfluence)) &&
        effect.args.has(kStrengths);
    return hasStrengths ? strengthFor(field, whom, effect.args.numbers(kStrengths), target) != 0
                        : matches(field, whom, target, &user);
}

bool leavesOut(const BattleField& field, const Criteria& criteria, const Actor& actor) {
    return contains(criteria.exceptTrademarks, actor.attributeInForce()) ||
           isOfType(field, actor, criteria.exceptTypes);
}

// Being left out comes first and beats all that would fit. Unlike in matches, cost and rarity are
// restrictions like the others here, so one of them can be enough when criteria are joined by any.
bool reaches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* owner) {
    if (leavesOut(field, criteria, actor)) {
        return false;
    }
    const auto isRange = [](const std::vector<int>& range) { return range.size() == 2; };
    // To ask for all of no tags is to ask for everybody.
    const bool asksTags =
        !criteria.characterTags.empty() || (criteria.isEvaluateOr && criteria.needsAllTags);
    const Restriction restrictions[] = {
        {!criteria.trademarks.empty(), contains(criteria.trademarks, actor.attributeInForce())},
        {!criteria.characterTypes.empty(), isOfType(field, actor, criteria.characterTypes)},
        {!criteria.mainTypes.empty(), contains(criteria.mainTypes, typeInForce(field, actor))},
        {!criteria.characterGroups.empty(), isOfGroup(criteria.characterGroups, actor)},
        {isRange(criteria.characterCosts), isWithin(criteria.characterCosts, actor.parameter.cost)},
        {isRange(criteria.characterRarities),
         isWithin(criteria.characterRarities, actor.parameter.rarity)},
        {criteria.targetSelf, owner == &actor},
        {!criteria.positions.empty(), standsAt(criteria.positions, actor)},
        {!criteria.slots.empty(), holdsSlot(field, criteria.slots, actor)},
        {asksTags, hasTags(criteria, actor)},
    };
    const auto isThere = [](const Restriction& restriction) { return restriction.isThere; };
    // Without this, any_of over nothing would give false and all_of true. It is settled the other
    // way round here: criteria joined by any reach everybody, those joined by all nobody.
    if (std::ranges::none_of(restrictions, isThere)) {
        return criteria.isEvaluateOr;
    }
    return criteria.isEvaluateOr
               ? std::ranges::any_of(
                     restrictions, [](const Restriction& one) { return one.isThere && one.holds; })
               : std::ranges::all_of(restrictions, [](const Restriction& one) {
                     return !one.isThere || one.holds;
                 });
}

// Must agree with coefficientFor about which states have four strengths: a strength of 0 is not
// touched here and a factor of 1 there.
bool affects(const BattleField& field, const AbnormalState& state, const Actor& actor) {
    return hasFourStrengths(state) ? strengthFor(field, state, actor) != 0
                                   : matches(field, state.whom, actor);
}

bool isUnder(const BattleField& field, const Actor& actor, StateKind kind, bool hasAttribute) {
    const AbnormalState& state = field.status.state(kind);
    if (!state.isInForce()) {
        return false;
    }
    if (hasAttribute || state.whom.trademarks.empty()) {
        return affects(field, state, actor);
    }
    // One of the other restrictions may still hold.
    Criteria whom = state.whom;
    // The attribute is taken out of a copy, as the state itself must stay as it is. Joined by all,
    // the attribute was required and the answer is no; joined by any, a fitting type, for example,
    // is still enough.
    whom.trademarks.clear();
    return whom.isEvaluateOr && matches(field, whom, actor);
}

// Some ailments are kept by each enemy, others by the field for all of them, and a few by both, so
// each kind has to be looked up where it lives. Kinds without a case of their own go by the field
// alone.
bool suffersFrom(const BattleField& field, const Actor& enemy, StateKind kind) {
    const auto isInForce = [&field](StateKind state) { return field.status.isInForce(state); };
    // Immunity to all but some states is one to each of the others.
    const auto isImmune = [&](StateKind ailment) {
        // If the exceptions list just Delay, NoPoison holds and NoDelay doesn't, unless NoDelay is
        // in force as a state of its own.
        const AbnormalState& immunity = field.status.state(StateKind::ImmunityExcept);
        return isInForce(kind) || (immunity.isInForce() && !contains(immunity.badStates, ailment));
    };
    const CharacterAbnormalState& own = enemy.abnormalState;
    switch (kind) {
    case StateKind::Delay:
        // The targets are listed by original slot index, so one enemy can be delayed while another
        // isn't.
        return contains(field.status.state(kind).delayTargets, enemy.originalSlotIndex);
    case StateKind::DeadlyPoison: return own.deadlyPoisonTurns > 0 || isInForce(kind);
    case StateKind::EnemyPoison: return isInForce(kind) || isInForce(StateKind::MaxHpPoison);
    // Here, as for Counter, a count below 0 is in force too; the other counts must be above 0.
    case StateKind::Formidable: return own.formidableTurns != 0;
    case StateKind::EnemyParalysis: return own.enemyParalyzeTurns > 0;
    case StateKind::EnemyGuts: return own.gutsTurns > 0;
    case StateKind::Counter: return own.counterTurns != 0;
    case StateKind::ComboBarrier: return own.barrier.turns > 0;
    case StateKind::Charm: return own.amoramTurns > 0;
    case StateKind::CharmLock: return own.amoramLockedTurns > 0;
    case StateKind::BountyHead: return own.bountyHeadTurns > 0;
    case StateKind::DoubleTurnDamage:
        return isInForce(StateKind::TurnDamage) &&
               field.status.state(StateKind::TurnDamage).isDuplication;
    case StateKind::NoDelay: return isImmune(StateKind::Delay);
    case StateKind::NoPoison: return isImmune(StateKind::EnemyPoison);
    case StateKind::NoDeadlyPoison: return isImmune(StateKind::DeadlyPoison);
    case StateKind::NoDefenseDown: return isImmune(StateKind::DefenseDown);
    case StateKind::NoDamageUpPoison: return isImmune(StateKind::EnemyDamageUpPoison);
    default: return isInForce(kind);
    }
}

// Doesn't ask whether a state with a single coefficient touches the character; that is for affects
// or isUnder. For one with four strengths, 0 becomes 1 so that multiplying by it changes nothing.
double coefficientFor(const BattleField& field, const AbnormalState& state, const Actor& actor) {
    if (!hasFourStrengths(state)) {
        return state.coefficient;
    }
    const double strength = strengthFor(field, state, actor);
    return strength == 0 ? 1 : strength;
}

}  // namespace Quest
