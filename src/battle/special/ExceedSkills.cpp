/*
 * Decides when exceed skills become usable and applies them to the party. A skill's status goes
 * from Wait to PreReady once isExceedReady has held and its caller has set it, to Ready in
 * announceExceed, and to Active in exceed. countForExceed raises the counts that some conditions
 * compare later. Each condition is judged by holds, which picks a test by type and hands it the
 * battle, the actor and the condition's arguments.
 */
#include "battle/special/ExceedSkills.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/Slots.h"
#include "battle/rules/Strength.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/StateConditions.h"
#include "battle/special/Crew.h"
#include "battle/special/SpecialConditions.h"

namespace Quest {
namespace {

// Holds references only, so it must not be kept beyond the check that it was made for.
struct Asked {
    const Battle& battle;
    const Actor& actor;
    const Arguments& arguments;
};

// With nothing to compare it with no share holds.
bool isWithin(const Arguments& arguments, int64_t base, int64_t value) {
    return base != 0 &&
           Limits(arguments).hold(static_cast<double>(value), static_cast<double>(base));
}

// With the slot that he holds, or what he has charged.
int64_t attackNow(const Battle& battle, const Actor& actor) {
    // The product is cut off, not rounded: an attack of 1001 with a slot factor of 1.5 gives 1501.
    return static_cast<int64_t>(static_cast<float>(attackWithStates(battle, actor)) *
                                slotFactor(battle.field, actor));
}

bool isStrong(const Asked& a) {
    // Measured against the attack without states or slot, so the share can go beyond the whole.
    return isWithin(a.arguments, a.actor.parameter.baseAttack, attackNow(a.battle, a.actor));
}

bool isEnemyStrong(const Asked& a) {
    // One enemy is enough, and each is measured against its own base attack.
    return a.battle.field.enemies.find([&a](const Actor& enemy) {
        return !enemy.isBlownAway() &&
               isWithin(a.arguments, enemy.parameter.baseAttack, attackNow(a.battle, enemy));
    });
}

// Tags don't count where all that is asked for has to hold; quests are balanced with that.
bool hasAskedCrew(const Asked& a) {
    // A copy, since the condition's own arguments must keep their tags. Once these are removed,
    // the list counts as left out: with trademarks {1} and tags {5}, an ally of attribute 1 passes
    // without tag 5. Where one hit is enough, the tags stay and count.
    Arguments arguments = a.arguments;
    if (arguments.integer("is_evaluate_and") != 0) {
        arguments.remove("character_tags");
    }
    return hasCrew(a.battle, a.actor, arguments, isAskedFor);
}

bool hasPotentials(const Battle& battle, const Actor& member, const Arguments& arguments) {
    // isAskedFor fits no one when a condition names no lists and one hit is enough. Asking it
    // regardless would therefore fail conditions that name potentials alone.
    const bool isRestricted =
        !arguments.integers("trademarks").empty() || !arguments.integers("character_types").empty();
    return hasAskedPotentials(battle, member, arguments) &&
           (!isRestricted || isAskedFor(battle, member, arguments));
}

bool hasHealth(const Asked& a) {
    const TeamStatus& party = a.battle.field.status;
    // A party without health fails here, even where the limits would allow a share of 0.
    return party.teamHp >= 1 && isWithin(a.arguments, party.totalMaxHp, party.teamHp);
}

bool isTurnPassed(const Asked& a) {
    // The turn itself isn't enough: with turn 3 this first holds when battleTurns is 4.
    return a.arguments.has("turn") && a.battle.progress.battleTurns > a.arguments.integer("turn");
}

bool isWithinTurns(const Asked& a) {
    // Holds only in the allies' turn of the last wave. With turn 2 it holds while
    // turnsSinceContinue is at most 3; a turn of -1 never holds.
    return a.battle.turn == Team::Allies && a.battle.isLastWave() && a.arguments.has("turn") &&
           a.arguments.integer("turn") != -1 &&
           a.arguments.integer("turn") >= a.battle.progress.turnsSinceContinue - 1;
}

bool hasCount(const Asked& a, int count) {
    return a.arguments.has("count") && count >= a.arguments.integer("count");
}

bool isAfterExchange(const Asked& a) {
    const AbnormalState& state = a.battle.field.status.state(StateKind::CaptainExchange);
    return state.isInForce() && state.isShift && a.actor.leaderShift.leaderShifted;
}

// Marks that others set with 1, and that count from the next look on.
constexpr int kSeen = 2;
// Types that ask nothing end in false, as do numbers that no case names. Whoever wants all
// conditions to hold must therefore pass over the markers first. That AnyIsEnough is false too
// keeps it from fulfilling the skill by itself.
bool holds(ExceedConditionType type, const Asked& a) {
    using T = ExceedConditionType;
    const Skill& skill = a.actor.exceedSkill();
    switch (type) {
    case T::Crew: return hasAskedCrew(a);
    case T::Attack: return isStrong(a);
    case T::EnemyAttack: return isEnemyStrong(a);
    case T::PartyHealth: return hasHealth(a);
    case T::SupporterSawSkill: return skill.usedSupportSkillUsedSkillType == kSeen;
    case T::SupporterSawEnemysSkill: return skill.usedSupportSkillTakedSkillType == kSeen;
    case T::States:
        // This list and hasFelledWanted are emptied at the end of refreshExceedSkills. What they
        // tell can thus count only in the first round of checks after it happened, for all allies
        // alike.
        return hasListedStates(a.battle, a.arguments,
                               a.battle.memory.enemyAbnormalTypesForExceedCondition);
    case T::TurnsPassed: return isTurnPassed(a);
    case T::WithinTurns: return isWithinTurns(a);
    case T::WeaknessAttacks: return hasCount(a, skill.gotSlotCount);
    case T::Slot: return holdsOneOf(a.actor, a.arguments.integers("slots"));
    case T::UsedSkills: return hasCount(a, skill.usedSkillCount);
    // It means another character, not another form of the same one.
    case T::Transformed:
    case T::Changed: return a.actor.uniqueAbnormalState.changeCharacterTurns > 0;
    case T::Potentials: return hasCrew(a.battle, a.actor, a.arguments, hasPotentials);
    case T::FelledEnemy: return a.battle.memory.hasFelledWanted;
    case T::StatesAsGiven: return hasStrongState(a.battle, a.actor, a.arguments);
    case T::CaptainExchange: return isAfterExchange(a);
    case T::Form: return a.actor.uniqueAbnormalState.canExceedFromLeaderSkillTransform;
    // Among the others.
    case T::MemberTags:
        return membersHaveTags(a.battle.field, AskedTags(a.arguments), &a.actor) == true;
    case T::None:
    case T::NoCaptainNeeded:
    case T::OwnAnimation:
    case T::AnyIsEnough: break;
    }
    return false;
}

// These say something about the skill and ask nothing of the battle. holds is false for them, so
// without this a skill that carries one could never have all its conditions met.
bool isMarker(const SkillCondition& condition) {
    return condition.is(ExceedConditionType::NoCaptainNeeded) ||
           condition.is(ExceedConditionType::OwnAnimation);
}

bool hasCondition(const Skill& skill, ExceedConditionType type) {
    return firstOfType(skill.conditions, type);
}

}  // namespace

bool mayExceed(const Actor& actor) {
    return actor.hasExceedSkill() &&
           (actor.hasCaptainMark() ||
            hasCondition(actor.exceedSkill(), ExceedConditionType::NoCaptainNeeded));
}

bool isExceedReady(const Battle& battle, const Actor& actor) {
    const Skill& skill = actor.exceedSkill();
    // Only a waiting skill is judged. Once it is PreReady or further, a condition that ceases to
    // hold doesn't take it back here.
    if (!mayExceed(actor) || skill.exceedSkillStatus != ExceedStatus::Wait) {
        return false;
    }
    const auto isMet = [&](const SkillCondition& condition) {
        return holds(static_cast<ExceedConditionType>(condition.type),
                     {battle, actor, condition.args});
    };
    if (hasCondition(skill, ExceedConditionType::AnyIsEnough)) {
        return std::ranges::any_of(skill.conditions, isMet);
    }
    // A skill that has only markers, or no conditions at all, is ready at once.
    return std::ranges::all_of(skill.conditions, [&](const SkillCondition& condition) {
        return isMarker(condition) || isMet(condition);
    });
}

// Called once for each event, with the ally who caused it. It raises a single count per skill,
// whatever the status of the skill, and doesn't judge readiness; that is left to the next
// isExceedReady.
void countForExceed(Battle& battle, const Actor& who, ExceedCount count) {
    constexpr int kMost = 999;
    const bool isSkill = count == ExceedCount::SkillUses;
    battle.field.allies.each([&](Actor& ally) {
        if (ally.isBlownAway() || !ally.hasExceedSkill()) {
            return;
        }
        Skill& skill = ally.exceedSkill();
        // The first of its kind decides for all.
        const auto counting =
            std::ranges::find_if(skill.conditions, [isSkill](const SkillCondition& each) {
                return each.is(isSkill ? ExceedConditionType::UsedSkills
                                       : ExceedConditionType::WeaknessAttacks);
            });
        // Others' deeds count only if the condition found here says so. If the first UsedSkills
        // condition has is_contain_others 0 and a second has 1, only the character's own uses
        // count for both.
        if (counting != skill.conditions.end() &&
            (&ally == &who || counting->args.integer("is_contain_others") != 0)) {
            int& number = isSkill ? skill.usedSkillCount : skill.gotSlotCount;
            // At 999 the count stays where it is.
            number = std::min(kMost, number + 1);
        }
    });
}

bool hasExceedAnimation(const Actor& actor) {
    return actor.usesExceedMultipleSkill &&
           hasCondition(actor.exceedSkill(), ExceedConditionType::OwnAnimation);
}

bool isExceedNew(const Actor& actor) {
    return mayExceed(actor) && !actor.isBlownAway() &&
           actor.exceedSkill().exceedSkillStatus == ExceedStatus::PreReady;
}

Actor* announceExceed(Battle& battle) {
    // One ally for each call. Moving him on to Ready takes him out of isExceedNew, so the next
    // call finds the next one, and calling until null announces them all.
    Actor* const actor = battle.field.allies.find(isExceedNew);
    if (actor) {
        actor->exceedSkill().exceedSkillStatus = ExceedStatus::Ready;
    }
    return actor;
}

// Adds to the lists without renewing the bonuses; exceed does that afterwards, and another caller
// has to see to it as well.
void strengthen(TeamStatus& party, const ExceedReach& reach) {
    // Each counts once, however many have switched it on.
    const auto add = [](auto& list, const auto& entry) {
        // With attribute 2 in the list and a reach of 2 and 3, only 3 is added.
        if (!contains(list, entry)) {
            list.push_back(entry);
        }
    };
    for (const Attribute attribute : reach.attributes) {
        add(party.exceedAttributes, attribute);
    }
    for (const CharacterType type : reach.types) {
        add(party.exceedTypes, type);
    }
}

void exceed(Battle& battle, Actor& user, Outcome& outcome) {
    Skill& skill = user.exceedSkill();
    // A second call for the same skill changes nothing, not even the last triggered kind.
    if (skill.exceedSkillStatus == ExceedStatus::Active) {
        return;
    }
    skill.exceedSkillStatus = ExceedStatus::Active;
    TeamStatus& party = battle.field.status;
    strengthen(party, exceedReachOf(user));
    // The last kind is overwritten each time, while the list below keeps each kind once, in the
    // order of first use.
    party.lastTriggeredExceedType = static_cast<int>(exceedKindOf(user));
    if (!contains(party.triggeredExceedTypes, party.lastTriggeredExceedType)) {
        party.triggeredExceedTypes.push_back(party.lastTriggeredExceedType);
    }
    // Comes last, when the party's lists already hold what this skill adds.
    refreshBonuses(battle, outcome);
}

}  // namespace Quest
