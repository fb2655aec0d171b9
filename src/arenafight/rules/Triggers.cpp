/*
 * Decides whether the triggers of effects hold, and how near captain and super skills are to being
 * ready. Everything goes through one table whose index is the trigger's type: a row says in which
 * places the type is known and whether it is answered by a test, a number or a counter in the
 * fighter's log. Yes-or-no questions compare numbers with the trigger's limits, while readiness
 * measures the way from a start to a goal. Counters are left to the event and readiness functions.
 * A super condition that was met while falling is remembered in the fighter, so it has to be noted
 * while the fight runs.
 */
#include "arenafight/rules/Triggers.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "arenafight/rules/Matches.h"
#include "arenafight/rules/Unknown.h"

namespace arenafight {
namespace {

// Bundles the arguments so that all functions in the table share one signature. It holds
// references only and mustn't outlive the call that made it.
struct Question {
    const FightState& fight;
    const Trigger& trigger;
    const Subject& subject;
};

using Number = std::optional<int>;

bool always(const Question&) {
    return true;
}

bool isHealthWithin(const Question& asked) {
    // Notes, where there are any, take precedence over the fighter's present health. With neither,
    // the trigger doesn't hold.
    if (asked.subject.notes) {
        return asked.trigger.limits.hold(asked.subject.notes->health,
                                         asked.subject.notes->greatestHealth);
    }
    const Fighter* const fighter = asked.subject.fighter;
    return fighter && asked.trigger.limits.hold(fighter->health, fighter->greatestHealth);
}

// Without a time limit there is no number, so the trigger fails and readiness is 0.
Number secondsLeft(const Question& asked) {
    return asked.fight.hasLimit ? Number(asked.fight.secondsLeft()) : std::nullopt;
}

Number secondsGone(const Question& asked) {
    return asked.fight.hasLimit ? Number(asked.fight.secondsGone()) : std::nullopt;
}

const PerTeam<int>& remainingOf(const Question& asked) {
    return asked.subject.notes ? asked.subject.notes->remaining : asked.fight.remaining;
}

Number remaining(const Question& asked) {
    return asked.subject.team ? remainingOf(asked)[*asked.subject.team] : 0;
}

// With 3 left against 1 the lead is 2 and the arrears are -2. Both branches return a number, which
// is why arrears can dereference the result unchecked.
Number lead(const Question& asked) {
    if (!asked.subject.team) {
        return 0;
    }
    const PerTeam<int>& left = remainingOf(asked);
    return left[*asked.subject.team] - left[opponentOf(*asked.subject.team)];
}

Number arrears(const Question& asked) {
    return -*lead(asked);
}

// The team that a trigger is about, seen from the subject's; a stage sees as the player's team.
std::optional<Team> teamOf(const Question& asked) {
    const Team own = asked.subject.team.value_or(Team::Own);
    const Side side = asked.trigger.side.value_or(Side::Either);
    // Without a side it is the subject's own team, which is empty for a stage; with a side, a
    // stage does get a team.
    return side == Side::Ally    ? std::optional(own)
           : side == Side::Enemy ? std::optional(opponentOf(own))
                                 : asked.subject.team;
}

// Reserves and the fallen count, too.
template <class Test>
int countIn(const FightState& fight, Team team, Test&& test) {
    return static_cast<int>(std::ranges::count_if(fight.everybody(team),
                                                  [&](FighterId id) { return test(fight[id]); }));
}

template <class Test>
bool isNumberThere(const Question& asked, const std::vector<int>& list, Test&& test) {
    const std::optional<Team> team = teamOf(asked);
    // An empty list fails even if the limits would allow a count of 0. With a filled list, nobody
    // matching can still satisfy such limits.
    return team && !list.empty() &&
           asked.trigger.limits.number.holds(
               countIn(asked.fight, *team, [&](const Fighter& each) { return test(each, list); }));
}

bool hasAttributes(const Question& asked) {
    return isNumberThere(asked, asked.trigger.traits.attributes, hasAttribute);
}

bool hasTypes(const Question& asked) {
    return isNumberThere(asked, asked.trigger.traits.types, hasType);
}

bool hasTags(const Question& asked) {
    return isNumberThere(asked, asked.trigger.traits.tags, hasTag);
}

// With a team and a bound it counts; else each of the groups has to be there.
bool hasGroups(const Question& asked) {
    const auto& [fight, trigger, subject] = asked;
    const std::vector<int>& groups = trigger.traits.groups;
    if (trigger.side && !trigger.limits.number.isEmpty()) {
        return isNumberThere(asked, groups, [&fight](const Fighter& each, const auto& list) {
            return isOfGroup(fight, each, list);
        });
    }
    // Dereferences the subject's team, so it may run only after the check in the return below.
    const auto isThere = [&](int group) {
        return countIn(fight, *subject.team, [&](const Fighter& each) {
                   return fight.facts->isSame(each.groupId, group);
               }) > 0;
    };
    // The check for emptiness matters, as all_of is true for an empty list. The trigger's side
    // plays no part here: the subject's own team is searched.
    return subject.team && !groups.empty() &&
           (trigger.traits.oneIsEnough ? std::ranges::any_of(groups, isThere)
                                       : std::ranges::all_of(groups, isThere));
}

bool hasState(const Question& asked) {
    constexpr std::array<State, 4> kStates{State::Bound, State::SkillBound, State::Taunting,
                                           State::Paralysed};
    const Fighter* const fighter = asked.subject.fighter;
    const int state = asked.trigger.state;
    if (!fighter || state < 1) {
        return false;
    }
    // Numbers 1 to 4 index the array, so 3 gives kStates[2], Taunting. The order of the array is
    // therefore part of the data's meaning. 5 to 7 are handled below, and higher ones give false.
    if (state <= static_cast<int>(kStates.size())) {
        return fighter->has(kStates[static_cast<size_t>(state) - 1]);
    }
    constexpr int kPoisoned = 5;
    constexpr int kHalved = 6;
    constexpr int kConfused = 7;
    return (state == kPoisoned && fighter->has(State::Poisoned)) ||
           (state == kConfused && fighter->has(State::Confused)) ||
           (state == kHalved &&
            std::ranges::any_of(
                std::array{State::HalvedHealth, State::HalvedAttack, State::HalvedRestoration,
                           State::HalvedArmour, State::HalvedSpeed},
                [fighter](State halved) { return fighter->has(halved); }));
}

template <Team TEAM>
bool doesCaptainFight(const Question& asked) {
    const FightState& fight = asked.fight;
    // Holds if somebody in the team is the same character as its captain. hasCaptain comes first,
    // so that the captain's description is read only if there is one.
    return fight.hasCaptain(TEAM) && countIn(fight, TEAM, [&fight](const Fighter& each) {
                                         return each.description->characterId ==
                                                fight[CAPTAINS[TEAM]].description->characterId;
                                     }) > 0;
}

template <Team TEAM>
bool isCaptainLike(const Question& asked) {
    return asked.fight.hasCaptain(TEAM) &&
           matches(asked.fight, asked.fight[CAPTAINS[TEAM]], asked.trigger.traits);
}

bool isBossLike(const Question& asked) {
    // Looks at Team::Other whoever the subject is.
    return countIn(asked.fight, Team::Other, [&asked](const Fighter& each) {
               return each.isBoss && matches(asked.fight, each, asked.trigger.traits);
           }) > 0;
}

bool isArenaEvent(const Question& asked) {
    return asked.fight.mode.game == GameMode::ArenaEvent;
}

Number secondsWithoutSkill(const Question& asked) {
    // Needs a subject with a fighter, as readiness provides.
    return asked.subject.fighter->log[FighterCount::TicksWithoutSkill] / TICKS_PER_SECOND;
}

Number healthPercent(const Question& asked) {
    constexpr int kWhole = 100;
    const Fighter& fighter = *asked.subject.fighter;
    // Widened to 64 bits because health times 100 would overflow an int from about 21.5 million.
    // The result is cut, not rounded: 999 of 1000 gives 99. The greatest health mustn't be 0.
    return static_cast<int>(static_cast<int64_t>(fighter.health) * kWhole / fighter.greatestHealth);
}

// Each row sets exactly one of test, number and count, and the functions below rely on that:
// without a test or a count, readiness calls number unchecked.
struct Row {
    int uses;
    bool (*test)(const Question&) = nullptr;
    Number (*number)(const Question&) = nullptr;
    std::optional<FighterCount> count = {};
    // Seconds left and health fall towards their goal.
    bool falls = false;
};

using C = FighterCount;

// Flags that are joined with | in the table and tested with & in rowOf, so each use needs a bit of
// its own.
constexpr int N = static_cast<int>(TriggerUse::Now);
constexpr int S = static_cast<int>(TriggerUse::Skill);
constexpr int R = static_cast<int>(TriggerUse::Running);
constexpr int A = static_cast<int>(TriggerUse::Also);
constexpr int L = static_cast<int>(TriggerUse::Captain);
constexpr int U = static_cast<int>(TriggerUse::Super);

constexpr Row counted(int uses, C count) {
    return {uses, nullptr, nullptr, count};
}

// Index of the hasState row. It has to move along if that row ever does, since eventsOf treats
// this type specially.
constexpr int kReceivedState = 34;

// The position is the trigger's type, so rows can't be reordered or removed, and new ones go at
// the end. Some counters appear twice, such as HitsTaken at 14 for running effects and captains
// and at 42 for supers, because the types differ.
constexpr Row kRows[] = {
    {N | S | R | L | U, always},
    {N | S | R, isHealthWithin},
    {N | S | R | L, nullptr, secondsLeft, {}, true},
    {N | S | R | L, nullptr, secondsGone},
    {N | S | R, nullptr, remaining},
    {N | S | R, nullptr, lead},
    {N | S | R, nullptr, arrears},
    counted(R | L, C::Criticals),
    counted(R | L, C::Guards),
    counted(R | L, C::KnockBacks),
    {N | S | R | A | L, hasGroups},
    counted(R | L, C::AlliesFallen),
    counted(R | L, C::EnemiesFallen),
    counted(R | L, C::HitsGiven),
    counted(R | L, C::HitsTaken),
    counted(R | L, C::HealingsGiven),
    counted(R | L, C::HealingsTaken),
    {L, nullptr, secondsWithoutSkill},
    counted(L, C::AllyHealing),
    counted(L, C::EnemyHealing),
    counted(L, C::HarmGiven),
    counted(L, C::HarmTaken),
    counted(L, C::NormalAttacks),
    counted(L, C::HeavyAttacks),
    counted(L, C::FullAttacks),
    counted(L, C::HealingActs),
    counted(L, C::StatesGiven),
    counted(L, C::StatesTaken),
    counted(L, C::AllySkills),
    counted(L, C::EnemySkills),
    {N | R, doesCaptainFight<Team::Own>},
    {N | R, doesCaptainFight<Team::Other>},
    {N | S | R | A | L, hasAttributes},
    {N | S | R | A | L, hasTypes},
    {N | S | R, hasState},
    {N | S | R, isCaptainLike<Team::Own>},
    {N | S | R, isCaptainLike<Team::Other>},
    counted(U, C::AllySkillsTaken),
    counted(U, C::EnemySkillsTaken),
    {N | S | R, isBossLike},
    {N | S | R | A | L, hasTags},
    {N | S | R | A | U, isArenaEvent},
    counted(U, C::HitsTaken),
    counted(U, C::HarmTaken),
    counted(U, C::EnemySkills),
    counted(U, C::AlliesFallen),
    {U, nullptr, secondsLeft, {}, true},
    {U, nullptr, healthPercent, {}, true},
    counted(U, C::SkillBinds),
    counted(U, C::Delays),
    counted(U, C::HealingsTaken),
};

// Null for what this place doesn't know.
const Row* rowOf(const Trigger& trigger, TriggerUse use) {
    // Only a type outside the table is reported as unknown. One that exists but isn't meant for
    // this use quietly gives null, and callers take that as not holding or not ready.
    if (trigger.type < 0 || trigger.type >= static_cast<int>(std::size(kRows))) {
        noteUnknown("trigger", trigger.type);
        return nullptr;
    }
    const Row& row = kRows[trigger.type];
    return row.uses & static_cast<int>(use) ? &row : nullptr;
}

bool triggerHolds(const FightState& fight, const Trigger& trigger, const Subject& subject,
                  TriggerUse use) {
    const Row* const row = rowOf(trigger, use);
    if (!row) {
        return false;
    }
    const Question asked{fight, trigger, subject};
    if (row->test) {
        return row->test(asked);
    }
    // Rows with only a counter end up without a number and so don't hold here. Their counts are
    // read by eventsOf and readiness.
    const Number number = row->number ? row->number(asked) : std::nullopt;
    return number && trigger.limits.number.holds(*number);
}

// Falling from 100 to a goal of 40, a value of 70 gives -30 / -60 = 0.5. A goal that already lies
// at or behind the start counts as reached, which also rules out a division by zero.
double progress(double start, double now, double goal, bool falls) {
    return (falls ? goal >= start : goal <= start) ? 1 : (now - start) / (goal - start);
}

// May lie beyond 0 and 1: a captain's is divided by a factor first.
double readiness(const FightState& fight, const std::optional<Trigger>& condition,
                 const Fighter& fighter, TriggerUse use) {
    const Row* const row = condition ? rowOf(*condition, use) : nullptr;
    if (!row) {
        return 0;
    }
    const Subject subject{&fighter, fighter.team};
    const Question asked{fight, *condition, subject};
    if (row->test) {
        return row->test(asked) ? 1 : 0;
    }
    const Number now = row->count ? fighter.log[*row->count] : row->number(asked);
    // This one is measured against the condition's seconds rather than its goal. It always has a
    // number, so it can be read before the check below.
    if (row->number == secondsWithoutSkill) {
        return condition->seconds > 0 ? static_cast<double>(*now) / condition->seconds : 0;
    }
    if (!now || !condition->goal) {
        return 0;
    }
    constexpr double kAllHealth = 100;
    // Time left starts from the fight's limit in seconds and health from 100 percent; everything
    // else counts up from 0. With a limit of 180 seconds and a goal of 120, 150 seconds left give
    // 0.5.
    const double start = row->number == secondsLeft     ? fight.startLimit / TICKS_PER_SECOND
                         : row->number == healthPercent ? kAllHealth
                                                        : 0;
    return progress(start, *now, *condition->goal, row->falls);
}

}  // namespace

// Without further triggers this is true. Otherwise each is asked with the Also use, so a type
// whose row lacks that flag counts as not holding.
bool othersHold(const FightState& fight, const Effect& effect, const Subject& subject) {
    const auto alsoHolds = [&](const Trigger& trigger) {
        return triggerHolds(fight, trigger, subject, TriggerUse::Also);
    };
    return effect.moreTriggers.empty() ||
           (effect.oneTriggerIsEnough ? std::ranges::any_of(effect.moreTriggers, alsoHolds)
                                      : std::ranges::all_of(effect.moreTriggers, alsoHolds));
}

bool holds(const FightState& fight, const Effect& effect, const Subject& subject, TriggerUse use) {
    return othersHold(fight, effect, subject) && triggerHolds(fight, effect.trigger, subject, use);
}

// Nothing means that the trigger isn't one that counts events, while 0 means that it is but none
// are known, for instance without an owner.
std::optional<int> eventsOf(const Trigger& trigger, const Fighter* owner) {
    const Row* const row = rowOf(trigger, TriggerUse::Running);
    if (!row || !(row->count || trigger.type == kReceivedState)) {
        return std::nullopt;
    }
    if (!owner) {
        return 0;
    }
    if (row->count) {
        return owner->log[*row->count];
    }
    // The state indexes an array in the log, so it is checked against the size first. 0 and
    // anything beyond the end count as no events.
    const bool isKnown = trigger.state > 0 && trigger.state < static_cast<int>(FighterLog::STATES);
    return isKnown ? owner->log.states[static_cast<size_t>(trigger.state)] : 0;
}

// Unless readiness was already noted, the fighter must have a super skill, since it is
// dereferenced without a check.
double superReadiness(const FightState& fight, const Fighter& fighter) {
    return fighter.wasSuperReady
               ? 1
               : std::clamp(readiness(fight, fighter.description->superSkill->condition, fighter,
                                      TriggerUse::Super),
                            0.0, 1.0);
}

void noteSuperCondition(const FightState& fight, Fighter& fighter) {
    const auto& skill = fighter.description->superSkill;
    const Row* const row =
        skill && skill->condition ? rowOf(*skill->condition, TriggerUse::Super) : nullptr;
    // Health can rise again after reaching its goal, so this is kept once true. With a goal of 50
    // percent, 45 gives -55 / -50 = 1.1, clamped to 1, and later healing to 80 doesn't take it
    // back. A dip between two calls goes unnoticed. The row is null without a super skill, which
    // keeps superReadiness from being called then.
    fighter.wasSuperReady |= row && row->falls && superReadiness(fight, fighter) >= 1;
}

// Adds the shares of the team's active effects of this kind to 1: two of 0.25 give 1.5. Shares may
// be negative, and the lower bound keeps the divisor above 0, so a sum of -0.95 gives 0.1 instead
// of 0.05.
double captainFactor(const FightState& fight, Team team) {
    constexpr int kFactor = 16;
    constexpr double kLeast = 0.1;
    double more = 0;
    for (const RunningEffect& effect : fight.effects) {
        if (effect.kind == kFactor && effect.isOn && effect.holds && effect.team == team) {
            more += effect.effect->gaugeShare;
        }
    }
    return std::max(kLeast, more + 1);
}

double captainReadiness(const FightState& fight, Team team) {
    const Fighter& captain = fight[CAPTAINS[team]];
    if (!captain.description || !captain.activeSkill()) {
        return 0;
    }
    const std::optional<Trigger>& condition = captain.activeSkill()->condition;
    const Row* const row = condition ? rowOf(*condition, TriggerUse::Captain) : nullptr;
    double ready = readiness(fight, condition, captain, TriggerUse::Captain);
    // Only counters and the time without a skill are scaled by the factor; time limits and tests
    // keep their plain value. A reserved or running plan shows as fully ready, whatever the
    // counter says.
    if (row && (row->count || row->number == secondsWithoutSkill)) {
        const CaptainPlan& plan = fight.plans[team];
        ready = plan.isReserved || plan.isRunning ? 1 : ready / captainFactor(fight, team);
    }
    // Clamping comes after the division on purpose: 30 events for a goal of 10 give 3, and a
    // factor of 2 leaves 1.5, which is ready. Clamped first, it would be only 0.5.
    return std::clamp(ready, 0.0, 1.0);
}

}  // namespace arenafight
