/*
 * Decides whether the conditions of last taps, rushes and super cooperations hold. The centre is
 * holds, which judges one condition for an AskedCondition: whose skill it is, of which kind, and
 * among which members to count. isSpecialPossible asks it about the whole crew, while the
 * questions about cooperations go through holdsFor, with chosen members and a filter for the
 * conditions. hasListedStates can also be asked alone, with states that are given in addition to
 * those in force. Nothing here changes the battle.
 */
#include "battle/special/SpecialConditions.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/StateKinds.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/skills/StateLists.h"
#include "battle/special/Crew.h"

namespace Quest {
namespace {

using T = SpecialConditionType;

// Battle, owner and members are held by reference and must outlive it. It is built for a single
// question and not kept.
struct AskedCondition {
    const Battle& battle;
    const Actor& owner;
    Special special;
    // Among whom it counts.
    const CrewMembers& members;
    // Lifts the upper limit in hasCrew, but not the one in hasPotentials.
    bool mayBeTooMany = false;
};

bool hasPartyHealth(const Battle& battle, const Arguments& arguments) {
    const auto health = static_cast<double>(battle.field.status.teamHp);
    const auto most = static_cast<double>(std::max<int64_t>(1, battle.field.status.totalMaxHp));
    // A party with less than 1 health fails whatever the limits say.
    return health >= 1 && Limits(arguments).hold(health, most);
}

bool isUnderAnything(const TeamStatus& party) {
    return std::ranges::any_of(STATES, [&party](const StateInfo& info) {
        return info.side == StateSide::Party && party.isInForce(info.kind);
    });
}

CrewMembers countedAmong(const AskedCondition& asked) {
    CrewMembers counted;
    // Someone who isn't free can't join a strike, so a super cooperation doesn't count him. For
    // the other skills it is enough that he hasn't been blown away.
    std::ranges::copy_if(asked.members, std::back_inserter(counted), [&asked](const Actor* member) {
        return asked.special == Special::SuperCooperation ? isFree(*member)
                                                          : !member->isBlownAway();
    });
    return counted;
}

// The owner is one more of them where he counts.
int mostOf(const Arguments& arguments) {
    return static_cast<int>(
        arguments.integer("max", arguments.has("target_self") ? Party::PLACES : Party::PLACES - 1));
}

bool hasCrew(const AskedCondition& asked, const Arguments& arguments) {
    const CrewCount count =
        countAskedFor(asked.battle, asked.owner, countedAmong(asked), arguments);
    // At least one member is needed unless the condition names another number. How many groups,
    // attributes and types there must be is asked only for a super cooperation.
    return count.members >= arguments.integer("min", 1) &&
           (asked.mayBeTooMany || count.members <= mostOf(arguments)) &&
           (asked.special != Special::SuperCooperation ||
            (count.groups >= arguments.integer("min_character_group_ids") &&
             count.attributes >= arguments.integer("min_trademarks") &&
             count.types >= arguments.integer("min_character_types")));
}

bool hasPotentials(const AskedCondition& asked, const Arguments& arguments) {
    const bool countsOwner = arguments.has("target_self");
    const auto count = std::ranges::count_if(countedAmong(asked), [&](const Actor* member) {
        // The owner is left out unless target_self is there, even if he has the potentials
        // himself.
        return (countsOwner || member != &asked.owner) &&
               hasAskedPotentials(asked.battle, *member, arguments);
    });
    return count >= arguments.integer("min", 1) && count <= mostOf(arguments);
}

// A condition of a type that isn't handled here fails, and with it the whole skill, since the
// callers want all conditions to hold.
bool holds(const AskedCondition& asked, const SkillCondition& condition) {
    const Arguments& arguments = condition.args;
    const Actor& owner = asked.owner;
    const bool isOfRush = asked.special == Special::Rush;
    switch (static_cast<T>(condition.type)) {
    case T::LastWave: return asked.battle.isLastWave();
    case T::PartyHealth: return hasPartyHealth(asked.battle, arguments);
    case T::Slot: return holdsOneOf(owner, arguments.integers("slots"));
    case T::States: return hasListedStates(asked.battle, arguments);
    case T::SkillUsed: return owner.skill.skillStarted;
    case T::Crew: return hasCrew(asked, arguments);
    // For a rush this condition names places of the tap, which isRushOrder checks, so it mustn't
    // stand in the way here. For a super cooperation it asks for potentials, and a last tap can't
    // fulfil it.
    case T::OrderOrPotentials:
        return isOfRush ||
               (asked.special == Special::SuperCooperation && hasPotentials(asked, arguments));
    case T::Transformed: return isOfRush && owner.uniqueAbnormalState.transformTurns > 0;
    case T::Changed: return isOfRush && owner.uniqueAbnormalState.changeCharacterTurns > 0;
    case T::None: break;
    }
    return false;
}

const std::vector<SkillCondition>& conditionsOf(const Actor& owner, Special special) {
    switch (special) {
    case Special::LastTap: return owner.lastTapSkill.conditions;
    case Special::Rush: return owner.rushAttack.conditions;
    default: return owner.superCooperation.conditions;
    }
}

CrewMembers crewOf(const Battle& battle) {
    CrewMembers crew;
    battle.field.allies.each([&crew](const Actor& ally) { crew.push_back(&ally); });
    return crew;
}

// Whether the condition counts this ally, not whether it holds as a whole. With target_self the
// owner fits a crew condition even if he isn't what it asks for, unless is_evaluate_and is set.
// For potentials he has to have them like the others.
bool isFitting(const AskedCondition& asked, const Actor& ally, const SkillCondition& condition) {
    const Arguments& arguments = condition.args;
    const bool isOwner = &ally == &asked.owner;
    if (isOwner && !arguments.has("target_self")) {
        return false;
    }
    return condition.is(T::OrderOrPotentials)
               ? hasAskedPotentials(asked.battle, ally, arguments)
               : isAskedFor(asked.battle, ally, arguments) ||
                     (isOwner && arguments.integer("is_evaluate_and") == 0);
}

bool isAboutCrew(const SkillCondition& condition) {
    return condition.is(T::Crew) || condition.is(T::OrderOrPotentials);
}

// Whether all of a joint strike's conditions that are meant hold with these members.
bool holdsFor(const Battle& battle, const Actor& owner, const CrewMembers& members,
              bool (*isMeant)(const SkillCondition&)) {
    const AskedCondition asked{.battle = battle,
                               .owner = owner,
                               .special = Special::SuperCooperation,
                               .members = members,
                               .mayBeTooMany = true};
    // A condition that isn't meant counts as held, so a skill without any that are meant passes.
    return std::ranges::all_of(owner.superCooperation.conditions,
                               [&](const SkillCondition& condition) {
                                   return !isMeant(condition) || holds(asked, condition);
                               });
}

}  // namespace

bool hasListedStates(const Battle& battle, const Arguments& arguments,
                     const std::vector<StateKind>& given) {
    // This comes before the list is looked at, so even a list that allows a count of 0 isn't
    // fulfilled while the party is under nothing.
    if (given.empty() && !isUnderAnything(battle.field.status)) {
        return false;
    }
    std::vector<StateKind> kinds;
    for (const int code : arguments.integers("abnormal_types")) {
        const StateKind kind = standingFor(battle.field.status, static_cast<StateKind>(code));
        // Different codes may stand for the same kind, which must count once where a number of
        // states is asked for.
        if (!contains(kinds, kind)) {
            kinds.push_back(kind);
        }
    }
    const auto isKindThere = [&](StateKind kind) {
        // States in force count only if they are of the party's side. Those in given count
        // whatever their side.
        return (infoOf(kind).side == StateSide::Party && battle.field.status.isInForce(kind)) ||
               contains(given, kind);
    };
    // A counted damage cut is one, too. Where a list names both they are the same.
    if (contains(kinds, StateKind::DamageCut)) {
        // With both in the list and only the counted one in force, the count is 1. Left in, the
        // counted one would be found twice, once for itself and once as a damage cut.
        std::erase(kinds, StateKind::CountedDamageCut);
    }
    const auto isThere = [&](StateKind kind) {
        return isKindThere(kind) ||
               (kind == StateKind::DamageCut && isKindThere(StateKind::CountedDamageCut));
    };
    // A number is asked for only if both ends are named. With just one of them the list is judged
    // by all or any.
    if (arguments.has("min") && arguments.has("max")) {
        return Bounds::range(arguments).holds(
            static_cast<double>(std::ranges::count_if(kinds, isThere)));
    }
    // For an empty list all holds and any doesn't.
    return arguments.integer("is_evaluate_and") != 0 ? std::ranges::all_of(kinds, isThere)
                                                     : std::ranges::any_of(kinds, isThere);
}

bool isSpecialPossible(const Battle& battle, const Actor& owner, Special special) {
    const CrewMembers crew = crewOf(battle);
    // A skill without conditions is possible.
    return std::ranges::all_of(conditionsOf(owner, special), [&](const SkillCondition& condition) {
        return holds({battle, owner, special, crew}, condition);
    });
}

bool isCooperationPossible(const Battle& battle, const Actor& owner, const CrewMembers& members) {
    return holdsFor(battle, owner, members, [](const SkillCondition&) { return true; });
}

bool isCooperationsCrew(const Battle& battle, const Actor& owner, const CrewMembers& members) {
    return holdsFor(battle, owner, members, isAboutCrew);
}

bool isCooperationDue(const Battle& battle, const Actor& owner) {
    // No members are needed, because the conditions that count them are the very ones left out.
    return holdsFor(battle, owner, {},
                    [](const SkillCondition& condition) { return !isAboutCrew(condition); });
}

CrewMembers candidatesOf(const Battle& battle, const Actor& owner) {
    const CrewMembers crew = crewOf(battle);
    const AskedCondition asked{battle, owner, Special::SuperCooperation, crew};
    CrewMembers candidates;
    for (const Actor* const ally : crew) {
        // An ally is a candidate if he is free and fits at least one crew condition that holds for
        // the whole crew. A cooperation without such a condition has no candidates.
        const bool isMeant = std::ranges::any_of(
            owner.superCooperation.conditions, [&](const SkillCondition& condition) {
                return isAboutCrew(condition) && holds(asked, condition) &&
                       isFitting(asked, *ally, condition);
            });
        if (isFree(*ally) && isMeant) {
            candidates.push_back(ally);
        }
    }
    return candidates;
}

}  // namespace Quest
