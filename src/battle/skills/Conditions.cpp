/*
 * Decides whether the conditions of a skill hold at a given moment, and so which of its effects
 * act. The type number of a condition leads to one test, and the tests read the battle, the
 * arguments, the user and the moment from one shared bundle without changing anything. Conditions
 * are tied to effects either by an index that they name or by their own place, and those of one
 * effect are then combined. Some tests depend on counters for uses and for slots received; these
 * are raised by separate functions, which have to be called as skills are used and slots are
 * handed out.
 */
#include "battle/skills/Conditions.h"

#include <algorithm>
#include <array>
#include <optional>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/StateQuery.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/skills/StateConditions.h"
#include "data/character/CharacterGroups.h"

namespace Quest {
namespace {

// The highest count that the tests for slots, uses and meals accept. The counter of slots is
// capped at it, so it can't climb out of the range that its test allows.
constexpr int kCountedMost = 999;

// Lives only as long as one check, since it refers to the battle, the arguments and the moment
// without owning them. The user may be null, so each test that needs him has to ask first. It is
// filled by position, so the order of the first four members matters.
struct Asked {
    const Battle& battle;
    const Arguments& arguments;
    const Actor* user;
    const ConditionMoment& moment;

    // Derived from the battle, which must stay declared before these two because members are set
    // in the order of their declaration.
    const BattleField& field = battle.field;
    const TeamStatus& status = battle.field.status;
    int64_t maxHp() const {
        // While a skill runs, the maximum from its start is used, so that an effect that changes
        // the maximum doesn't tip the conditions of the effects after it.
        return moment.isInSkill ? status.maxHpAtSkillStart : status.totalMaxHp;
    }
};

// Whether a list holds in one of its entries, or in all.
template <class List, class Test>
bool holdsFor(const List& list, bool needsAll, const Test& test) {
    // An empty list holds when all are needed and fails when one is enough, so callers rule out
    // empty lists beforehand.
    return needsAll ? std::ranges::all_of(list, test) : std::ranges::any_of(list, test);
}

bool isWithinValues(const Arguments& arguments, double value) {
    return Bounds::comparisons(arguments, "value_").holds(value);
}

// "min" and "max", which both have to be there.
bool isWithinRange(const Arguments& arguments, int count, int least, int most) {
    // The count has to fit the limits of the caller as well as those of the data. With least 1, a
    // count of 0 fails even if the data gives min 0.
    return !arguments.text("min").empty() && !arguments.text("max").empty() && count >= least &&
           count <= most && Bounds::range(arguments).holds(count);
}

// Allies that match, also those that were blown away.
int countAllies(const Asked& asked, const Criteria& criteria) {
    return asked.field.allies.count(
        [&](const Actor& ally) { return matches(asked.field, criteria, ally); });
}

// ---- the party ----

bool hasPartyHealth(const Asked& asked) {
    // Measured by conditionHp and not by teamHp, which are separate values.
    return Limits(asked.arguments)
        .hold(static_cast<double>(asked.status.conditionHp), static_cast<double>(asked.maxHp()));
}

bool hasPartyMaxHealth(const Asked& asked) {
    return isWithinValues(asked.arguments, static_cast<double>(asked.maxHp()));
}

bool isCaptain(const Asked& asked) {
    const bool isMeant = asked.arguments.integer("leader") != 0;
    // The condition can ask for either answer: leader 0 wants somebody who is not captain. No user
    // counts as not being captain, and without the argument the condition fails.
    return asked.arguments.has("leader") && isMeant == (asked.user && asked.user->hasCaptainMark());
}

bool hasCaptainAttribute(const Asked& asked) {
    const Actor* const captain = asked.field.captain();
    return captain && contains(asked.arguments.integers("trademarks"), captain->attributeInForce());
}

bool hasCaptainType(const Asked& asked) {
    const Actor* const captain = asked.field.captain();
    return captain && isOfType(asked.field, *captain, asked.arguments.integers("character_types"));
}

bool hasMembersOfKind(const Asked& asked) {
    // Counts for one code at a time and adds up, so an ally who matches two of the codes counts
    // twice.
    const auto count = [&](const char* key, std::vector<int> Criteria::*list) {
        int sum = 0;
        for (const int code : asked.arguments.integers(key)) {
            Criteria criteria;
            criteria.*list = {code};
            sum += countAllies(asked, criteria);
        }
        return sum;
    };
    const auto fits = [&](const char* key, std::vector<int> Criteria::*list) {
        return !asked.arguments.integers(key).empty() &&
               isWithinRange(asked.arguments, count(key, list), 1, Party::PLACES);
    };
    // Either list is enough, and both are held against the same min and max. An empty list never
    // fits, so a condition that gives neither fails.
    return fits("trademarks", &Criteria::trademarks) ||
           fits("character_types", &Criteria::characterTypes);
}

bool hasAllAttributes(const Asked& asked) {
    constexpr std::array all{Attribute::Power, Attribute::Technical, Attribute::Speed,
                             Attribute::Heart, Attribute::Intellect};
    // Goes by the attribute in force, so a changed attribute counts and the original one doesn't.
    // One ally for each of the five is enough, and nobody is left out for being blown away.
    return std::ranges::all_of(all, [&](Attribute attribute) {
        return asked.field.allies.find(
            [=](const Actor& ally) { return ally.attributeInForce() == attribute; });
    });
}

bool hasMembersThere(const Asked& asked) {
    return isWithinValues(asked.arguments,
                          asked.field.allies.count(std::not_fn(&Actor::isBlownAway)));
}

bool hasAskedGroups(const Arguments& arguments, const std::vector<int>& there) {
    const std::vector<int> wanted = arguments.integers("character_group_ids");
    // Asking for no group at all fails. Groups are compared through isIdentical, so don't replace
    // it by a plain comparison of the numbers.
    return !wanted.empty() &&
           holdsFor(wanted, arguments.has("is_evaluate_and"), [&there](int group) {
               return std::ranges::any_of(
                   there, [group](int own) { return CharacterGroups::isIdentical(own, group); });
           });
}

bool hasGroups(const Asked& asked) {
    std::vector<int> groups;
    asked.field.allies.each([&](const Actor& ally) {
        if (!ally.isBlownAway()) {
            groups.push_back(ally.parameter.characterGroupId);
            // The supporter is looked up by the original place of the ally and not by the present
            // one, so he is still found after places were swapped. With an ally who is blown away
            // his supporter is left out too.
            const Actor* const support = asked.field.supports.at(ally.originalSlotIndex);
            if (support) {
                groups.push_back(support->parameter.characterGroupId);
            }
        }
    });
    return hasAskedGroups(asked.arguments, groups);
}

bool hasSupporter(const Asked& asked) {
    const Actor* const support = asked.user ? asked.user->supportActor.get() : nullptr;
    // Without a user or a supporter None is looked up, so a condition that lists None holds for
    // somebody who has no supporter.
    return contains(asked.arguments.integers("trademarks"),
                    support ? support->attributeInForce() : Attribute::None);
}

bool hasTotalCost(const Asked& asked) {
    // Read from the deck of the quest and not from the allies on the field.
    return asked.battle.quest.allyDeck.costsWithin(
        asked.arguments.integers("ally_characters_costs"),
        asked.arguments.integer("exclude_friend") == 0);
}

// ---- enemies, and how far the player is ----

bool hasEnemyHealth(const Asked& asked) {
    const Actor* strongest = nullptr;
    asked.field.enemies.each([&strongest](const Actor& enemy) {
        // Looks for the living enemy with the highest maximum, not the most health left. On a tie
        // the first one stays: of 500, 900 and 900 the second enemy is taken.
        if (enemy.isOnField() && enemy.isAlive() &&
            (!strongest || enemy.parameter.maxHealth > strongest->parameter.maxHealth)) {
            strongest = &enemy;
        }
    });
    // The skill may just have felled the last one.
    strongest = strongest ? strongest : asked.field.enemies.at(0);
    return strongest && Limits(asked.arguments)
                            .hold(static_cast<double>(strongest->parameter.health),
                                  static_cast<double>(strongest->parameter.maxHealth));
}

bool hasEnemyCount(const Asked& asked) {
    // The lower limit of 1 means that this can't be used to ask for a field without enemies.
    return isWithinRange(asked.arguments, asked.field.enemies.count(&Actor::isLeft), 1,
                         Party::PLACES);
}

bool hasLevel(const Asked& asked, int level) {
    // Level 0 fails whatever the bounds say.
    return level != 0 && isWithinValues(asked.arguments, level);
}

// ---- tags ----

bool hasTags(const Actor& actor, const AskedTags& asked) {
    return carriesTags(actor.parameter.characterTags, asked.tags, asked.needsAll);
}

// Nothing when the condition doesn't say which tags.
std::optional<bool> captainHasTags(const Asked& asked) {
    const AskedTags tags(asked.arguments);
    const Actor* const captain = asked.field.captain();
    // A missing captain gives no answer either, which is different from a captain without the
    // tags.
    if (!captain || tags.tags.empty()) {
        return std::nullopt;
    }
    // The partner's captain is asked only when there is no friend captain; the two are never both
    // looked at.
    const Actor* other = asked.field.friendCaptain();
    other = other ? other : asked.field.partnerCaptain();
    return hasTags(*captain, tags) ||
           (other && !asked.arguments.has("is_only_leader") && hasTags(*other, tags));
}

// ---- slots ----

bool hasOwnSlot(const Asked& asked) {
    const Actor* const user = asked.user;
    return user && user->abnormalState.slotDisabledTurns < 1 &&
           holdsOneOf(*user, asked.arguments.integers("slots"));
}

// Allies at one of the places, pairs of column and row, who have the slot; anywhere without places.
int countSlots(const Asked& asked, int code, std::span<const int> places) {
    return asked.field.allies.count([&](const Actor& ally) {
        // The code is resolved with the attribute of each ally, so one code can mean different
        // slots for different allies. Allies whose slot is disabled don't count, whatever they
        // hold.
        return (places.empty() || standsAt(places, ally)) &&
               ally.abnormalState.slotDisabledTurns < 1 &&
               slotOf(code, ally.attributeInForce()) == ally.status.chanceSlot;
    });
}

bool hasSlots(const Asked& asked) {
    const Arguments& arguments = asked.arguments;
    std::vector<int> slots = arguments.integers("slots");
    if (slots.empty()) {
        return false;
    }
    std::vector<int> places = arguments.integers("positions");
    // A missing actor adds the place -1, -1 instead of nothing. The list would otherwise stay
    // empty, and an empty list means anywhere.
    const auto addPlace = [&places](const Actor* actor) {
        places.insert(places.end(),
                      {actor ? actor->transform.column : -1, actor ? actor->transform.row : -1});
    };
    if (arguments.has("is_leader") && asked.field.captain()) {
        addPlace(asked.field.captain());
    }
    if (arguments.has("is_friend")) {
        addPlace(asked.field.friendCaptain());
    }
    const Bounds bounds = Bounds::comparisons(arguments);
    int sum = 0;
    for (const int slot : slots) {
        // An ally counts once for each listed code that fits his slot, so the sum can be higher
        // than the number of allies.
        sum += countSlots(asked, slot, places);
    }
    // From here the first way of counting that applies decides, so the order of these branches
    // matters. The first one takes all slots together and holds the sum against the bounds.
    if (arguments.has("slots_sum")) {
        return bounds.holds(sum);
    }
    // The list itself says how many are needed: [1, 1, 2] asks for at least two of code 1 and one
    // of code 2. With slots_num_fixed the numbers have to match exactly, so a third of code 1
    // would fail.
    if (arguments.has("slots_fixed")) {
        return std::ranges::all_of(slots, [&](int slot) {
            const auto wanted = std::ranges::count(slots, slot);
            const int there = countSlots(asked, slot, places);
            return arguments.has("slots_num_fixed") ? there == wanted : there >= wanted;
        });
    }
    // Without places each listed slot has to meet the bounds by itself, counted over the whole
    // party.
    if (places.empty()) {
        return std::ranges::all_of(
            slots, [&](int slot) { return bounds.holds(countSlots(asked, slot, {})); });
    }
    // A place takes two numbers, so 3 slots need 6. If the lengths don't pair up, one listed slot
    // at one of the places is enough.
    if (places.size() != 2 * slots.size()) {
        return sum > 0;
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        const std::span<const int> all(places);
        const bool isPaired = arguments.has("is_evaluate_and");
        // With is_evaluate_and each slot is tied to its own place: slot 1 of the list reads the
        // numbers at 2 and 3. Otherwise each slot may be at whichever of the places, but none of
        // them may be missing.
        if (countSlots(asked, slots[i], isPaired ? all.subspan(2 * i, 2) : all) < 1) {
            return false;
        }
    }
    return true;
}

// ---- what the character has done ----

bool hasGotSlots(const Asked& asked) {
    return asked.user &&
           isWithinRange(asked.arguments, asked.user->skill.gotSlotCount, 0, kCountedMost);
}

bool hasBeenUsed(const Asked& asked) {
    return asked.user &&
           isWithinRange(asked.arguments, skillUses(asked.battle, *asked.user, asked.arguments), 0,
                         kCountedMost);
}

bool hasUsesLeft(const Asked& asked) {
    // usedSkillCountLimit is read as the uses made so far, and the limit comes from the data. A
    // count of 2 lets the skill pass at 0 and at 1.
    return asked.user && asked.arguments.has("count") &&
           asked.user->skill.usedSkillCountLimit < asked.arguments.integer("count");
}

bool hasLimitedUsesLeft(const Asked& asked) {
    int64_t limit = asked.arguments.integer("value");
    const int recorded = asked.status.skillConditionLimit;
    // Zero means that no limit has been recorded yet. Otherwise the stricter one applies: with a
    // value of 3, a recorded 2 and 2 uses made, the condition fails although its own value would
    // allow one more.
    if (recorded != 0) {
        limit = std::min<int64_t>(limit, recorded);
    }
    return asked.arguments.has("value") && asked.status.skillConditionUses < limit;
}

// Only the party's skills share their uses. They are asked as they act, and before.
bool hasGroupUsesLeft(const Asked& asked) {
    if (!asked.moment.isInSkill && !asked.moment.isForeseen) {
        return true;
    }
    // Without the list of skills or the count the condition fails, but only at the moments that
    // get this far.
    return asked.arguments.has("skill_ids") && asked.arguments.has("count") &&
           usesByGroup(asked.battle, asked.arguments) < asked.arguments.integer("count");
}

bool hasStock(const Asked& asked) {
    const int64_t least = asked.arguments.integer("min", -1);
    const int64_t most = asked.arguments.integer("max", -1);
    // -1 leaves a side open. One side is enough here, unlike in isWithinRange, but a condition
    // with neither fails.
    if (!asked.user || (least == -1 && most == -1)) {
        return false;
    }
    const int64_t stock = stockFor(asked.battle, *asked.user,
                                   static_cast<int>(asked.arguments.integer("stock_type")));
    return (least == -1 || stock >= least) && (most == -1 || stock <= most);
}

bool hasGivenUpCaptaincy(const Asked& asked) {
    // The state of the party remembers who it is about by his place, so the user has to be at that
    // place, and he must no longer be marked as leader.
    return asked.user && asked.status.isInForce(StateKind::CaptainExchange) &&
           asked.status.exchangeState == asked.user->slotIndex && !asked.user->parameter.isLeader;
}

bool isTransformed(const Asked& asked) {
    return asked.user && asked.user->isOnField() &&
           asked.user->uniqueAbnormalState.transformTurns > 0;
}

bool hasStateCount(const Asked& asked) {
    const StateCounts counts = stateCounts(asked.battle);
    return isWithinValues(asked.arguments,
                          asked.arguments.has("is_ally") ? counts.allies : counts.enemies);
}

bool hasMovieCombo(const Asked& asked) {
    const int combo = asked.moment.movieCombo;
    // A moment without a combo, given as -1, lets the condition pass instead of failing it.
    return combo == -1 || Bounds::comparisons(asked.arguments).holds(combo);
}

bool hasEaten(const Asked& asked) {
    return asked.user &&
           isWithinRange(asked.arguments, asked.user->uniqueParameter.mealsEaten, 0, kCountedMost);
}

bool holds(SkillConditionType type, const Asked& a) {
    using T = SkillConditionType;
    switch (type) {
    case T::None: return true;
    case T::PartyHealth: return hasPartyHealth(a);
    case T::Captain: return isCaptain(a);
    case T::States: return hasStates(a.battle, a.arguments);
    case T::EnemyHealth: return hasEnemyHealth(a);
    case T::EnemyCount: return hasEnemyCount(a);
    case T::CaptainAttribute: return hasCaptainAttribute(a);
    case T::CaptainType: return hasCaptainType(a);
    case T::Members: return hasMembersOfKind(a);
    case T::UsesInTurn: return hasLimitedUsesLeft(a);
    case T::LapLevel: return hasLevel(a, a.battle.quest.mapGameLapLevel);
    case T::Eaten: return hasEaten(a);
    case T::Slots: return hasSlots(a);
    case T::BossLevel: return hasLevel(a, a.battle.quest.vinclaBossLevel);
    case T::GotSlots: return hasGotSlots(a);
    case T::Uses: return hasBeenUsed(a);
    case T::UsesLeft: return hasUsesLeft(a);
    case T::Stock: return hasStock(a);
    case T::Groups: return hasGroups(a);
    case T::PartyMaxHealth: return hasPartyMaxHealth(a);
    // The exact opposite of States, so whatever makes that test fail makes this one hold.
    case T::NoStates: return !hasStates(a.battle, a.arguments);
    case T::GoodStateCount: return isWithinValues(a.arguments, stateCounts(a.battle).good);
    case T::AllAttributes: return hasAllAttributes(a);
    case T::UsedSkills: return hasUsedOneOf(a.field, a.arguments.integers("skill_ids"));
    case T::MembersThere: return hasMembersThere(a);
    case T::ShortenedTurns:
        return a.user && isWithinValues(a.arguments, a.user->skill.shortenedTurns);
    case T::OwnSlot: return hasOwnSlot(a);
    case T::NotStrengthened: return !isStrengthened(a.battle);
    case T::StatesAsGiven: return hasStatesAsGiven(a.battle, StateQuery(a.arguments));
    case T::Supporter: return hasSupporter(a);
    case T::CaptaincyGivenUp: return hasGivenUpCaptaincy(a);
    case T::Transformed: return isTransformed(a);
    case T::UsedSkillsOfGroups: return hasAskedGroups(a.arguments, a.status.usedSkillGroupIds);
    case T::StateCount: return hasStateCount(a);
    case T::MovieCombo: return hasMovieCombo(a);
    case T::UsesTogether: return hasGroupUsesLeft(a);
    // The answer can be yes, no or nothing. Nothing equals neither true nor false, so a condition
    // without an answer fails here and also in its negative form below. Don't turn the negative
    // ones into a plain "not".
    case T::CaptainTags: return captainHasTags(a) == true;
    case T::EnemyTags: return enemyHasTags(a.field, AskedTags(a.arguments)) == true;
    case T::MemberTags: return membersHaveTags(a.field, AskedTags(a.arguments)) == true;
    case T::NoCaptainTags: return captainHasTags(a) == false;
    case T::NoEnemyTags: return enemyHasTags(a.field, AskedTags(a.arguments)) == false;
    case T::NoMemberTags: return membersHaveTags(a.field, AskedTags(a.arguments)) == false;
    case T::TotalCost: return hasTotalCost(a);
    }
    // Reached by a number from the data that matches no type. Such a condition fails, so an
    // unknown one holds its effect back instead of letting it through.
    return false;
}

// Names the effect that a condition belongs to; without it the place does.
constexpr const char* kPlace = "effect_index";

bool belongsTo(std::span<const SkillCondition> conditions, size_t condition, size_t effect) {
    // The first condition decides for the whole list whether effects are named. In a named list,
    // one that lacks the index gets -1 and belongs to no effect. The list must not be empty.
    const bool isNamed = conditions.front().args.has(kPlace);
    const int64_t place =
        isNamed ? conditions[condition].args.integer(kPlace, -1) : static_cast<int64_t>(condition);
    return place == static_cast<int64_t>(effect);
}

}  // namespace

bool conditionHolds(const Battle& battle, const SkillCondition& condition, const Actor* user,
                    const ConditionMoment& moment) {
    // A condition can be meant for one side of a character who switches; -1 stands for both. It
    // fails on the other side before its own test is asked, and also when there is no user who
    // could be on a side.
    const bool isOtherSide =
        condition.changeSwitch != -1 &&
        (!user || user->uniqueAbnormalState.changeSkillSwitch != condition.changeSwitch);
    return !isOtherSide && holds(static_cast<SkillConditionType>(condition.type),
                                 {battle, condition.args, user, moment});
}

bool effectActs(const Battle& battle, std::span<const SkillCondition> conditions, size_t effect,
                const Actor* user, const ConditionMoment& moment,
                std::vector<const SkillCondition*>* failed) {
    // Notes each condition that fails on the way. The checks stop as soon as the answer is clear,
    // so the notes may be incomplete, and where one of several is enough they can hold failures
    // although the effect acts. The pointers lead into the caller's list, which has to outlive
    // them.
    const auto holds = [&](const SkillCondition& each) {
        const bool does = conditionHolds(battle, each, user, moment);
        if (!does && failed) {
            failed->push_back(&each);
        }
        return does;
    };
    if (conditions.empty() || !conditions.front().args.has(kPlace)) {
        // Paired by place: condition 0 guards effect 0. Effects beyond the last condition are free
        // to act, so with one condition effect 1 always does.
        return effect >= conditions.size() || holds(conditions[effect]);
    }
    std::vector<const SkillCondition*> own;
    for (size_t i = 0; i < conditions.size(); ++i) {
        if (belongsTo(conditions, i, effect)) {
            own.push_back(&conditions[i]);
        }
    }
    // In a named list it is the other way round: an effect that no condition names doesn't act.
    // Whether all of its conditions must hold or one is enough is read from the first of them.
    return !own.empty() && holdsFor(own, !own.front()->args.has("is_or_multiple_condition"),
                                    [&](const SkillCondition* each) { return holds(*each); });
}

std::optional<bool> membersHaveTags(const BattleField& field, const AskedTags& asked,
                                    const Actor* leftOut) {
    // Without bounds for the number of members there is nothing to judge, so no answer is given.
    if (!asked.members) {
        return std::nullopt;
    }
    const int count = field.allies.count(
        [&](const Actor& ally) { return &ally != leftOut && hasTags(ally, asked); });
    return !asked.tags.empty() && asked.members->holds(count);
}

std::optional<bool> enemyHasTags(const BattleField& field, const AskedTags& asked) {
    if (asked.tags.empty()) {
        return std::nullopt;
    }
    // One enemy who is still left and carries the tags is enough; those already gone don't count.
    return field.enemies.find([&asked](const Actor& enemy) {
        return enemy.isLeft() && hasTags(enemy, asked);
    }) != nullptr;
}

const SkillCondition* conditionOf(std::span<const SkillCondition> conditions, size_t effect,
                                  SkillConditionType type) {
    for (size_t i = 0; i < conditions.size(); ++i) {
        // Gives the first match. belongsTo looks at the front of the list, which is fine here
        // because an empty list never enters the loop.
        if (conditions[i].is(type) && belongsTo(conditions, i, effect)) {
            return &conditions[i];
        }
    }
    return nullptr;
}

void countLimitedUse(TeamStatus& party, std::span<const SkillCondition> conditions) {
    for (const SkillCondition& condition : conditions) {
        if (condition.is(SkillConditionType::UsesInTurn) && condition.args.has("value")) {
            const auto limit = static_cast<int>(condition.args.integer("value"));
            int& lowest = party.skillConditionLimit;
            // Keeps the lowest limit of all skills used so far, with zero for none yet: 3 and then
            // 2 leaves 2, and a later 5 changes nothing.
            lowest = lowest == 0 ? limit : std::min(lowest, limit);
        }
    }
    // Counted once for each call, also for a skill that sets no limit, because the uses are shared
    // by the party.
    ++party.skillConditionUses;
}

void countUseByGroup(Battle& battle, const Actor& user, std::span<const SkillCondition> conditions,
                     size_t effect) {
    // Only an effect that carries such a condition is counted, so the effect given must be the one
    // that really acts.
    if (!conditionOf(conditions, effect, SkillConditionType::UsesTogether)) {
        return;
    }
    std::vector<SkillUses>& uses = battle.field.status.limitedUsingSkills;
    // Kept by the id of the skill and not by the user, so two allies with the same skill add to
    // one entry.
    const auto known = std::ranges::find(uses, user.skill.skillId, &SkillUses::skillId);
    if (known == uses.end()) {
        uses.push_back({user.skill.skillId, 1});
    } else {
        ++known->count;
    }
}

int usesByGroup(const Battle& battle, const Arguments& asked) {
    const std::vector<int> skills = asked.integers("skill_ids");
    int uses = 0;
    for (const SkillUses& each : battle.field.status.limitedUsingSkills) {
        // Goes through the recorded uses and not through the ids asked for, so an id that is
        // listed twice isn't counted twice. Skills never recorded add nothing.
        uses += contains(skills, each.skillId) ? each.count : 0;
    }
    return uses;
}

void countGotSlot(Battle& battle, const Actor& actor, Slot slot) {
    battle.field.allies.each([&](Actor& ally) {
        // Each ally counts for himself, whoever received the slot. The first of his lists with
        // such a condition is the one that counts, and the return below ends the work for this
        // ally only, so one slot never counts twice for him.
        for (const auto* const list :
             {&ally.skill.conditions, &ally.skill.sub1Conditions, &ally.skill.sub2Conditions}) {
            const auto counting = std::ranges::find_if(*list, [](const SkillCondition& each) {
                return each.is(SkillConditionType::GotSlots);
            });
            if (ally.isBlownAway() || counting == list->end()) {
                continue;
            }
            // The attribute is that of the actor who got the slot, not of the ally who is
            // counting.
            const bool isMeant =
                listsSlot(counting->args.integers("slots"), slot, actor.attributeInForce());
            ally.skill.gotSlotCount =
                std::min(ally.skill.gotSlotCount + (isMeant ? 1 : 0), kCountedMost);
            return;
        }
    });
}

int skillUses(const Battle& battle, const Actor& user, const Arguments& asked) {
    int uses = user.skill.usedSkillCount;
    if (asked.integer("is_contain_others") != 0) {
        battle.field.allies.each(
            [&](const Actor& ally) { uses += &ally == &user ? 0 : ally.skill.usedSkillCount; });
    }
    return uses;
}

int64_t stockFor(const Battle& battle, const Actor& user, int stockType) {
    const TeamStatus& party = battle.field.status;
    // The numbers come from stock_type in the data. Some stocks belong to the party and some to
    // the user, and each number without a case of its own reads damageSinceAttack.
    switch (stockType) {
    case 2: return party.lastTurnDamage;
    case 3: return party.lastTurnOverkill;
    case 4: return user.status.totalOverHealed;
    case 5: return user.status.totalStockDamage;
    case 6: return user.abnormalState.stockedCount;
    case 7: return user.status.totalNormalDamage;
    case 9: return user.skill.usedAllySkillCount;
    default: return party.damageSinceAttack;
    }
}

}  // namespace Quest
