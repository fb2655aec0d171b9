/*
 * Gives fighters states that last for a time, shortens them and lets them run out. An effect
 * reaches one of the functions that take an EffectUse, which goes through the targets, draws for
 * most kinds and writes the remaining ticks into target.states. Poisons and healings over time
 * also keep lists of entries, longest first, and the ticks of their state are those of the first
 * entry, so list and ticks have to change together. passStates takes one tick off all of them, and
 * passHealings pays out the healings. Changes to halved values end in sumUpRaises.
 */
#include "arenafight/rules/StateKinds.h"

#include <algorithm>
#include <array>
#include <span>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/HarmKinds.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Values.h"

namespace arenafight {
namespace {

namespace K = SkillKinds;

constexpr int kMostTicks = 3960;

// Tells giveState what a kind does. Poison, HalveValues and ThrowOut have functions of their own
// in give(), so whether the time adds up is read from the row only for the other kinds.
struct StateRow {
    int kind;
    State state;
    // A new time is added to the old one, or takes its place.
    bool adds = true;
    // Its number in triggers; 0 where none counts it.
    int number = 0;
    // Even those draw who have resisted or avoided it.
    bool drawsForAll = false;
};

// giveState looks its kind up here without checking that it was found, so each kind that is sent
// there needs a row.
constexpr StateRow kGiven[] = {
    {K::Bind, State::Bound, true, 1},
    {K::BindSkill, State::SkillBound, true, 2},
    {K::Paralyse, State::Paralysed, true, 4},
    {K::Taunt, State::Taunting, true, 3},
    {K::Poison, State::Poisoned, true, 5},
    {K::HalveValues, State::HalvedHealth, true, 6},
    {K::Confuse, State::Confused, false, 7},
    {K::ThrowOut, State::Out, false, 0, true},
    {K::BindHealing, State::Unhealable, false, 0, true},
};

// The order counts: the statuses of an effect are numbered from 1 along this list, so status 2 is
// HalvedAttack. passStates uses the same list to notice that a halving is over.
constexpr State kHalved[]{State::HalvedHealth, State::HalvedAttack, State::HalvedRestoration,
                          State::HalvedArmour, State::HalvedSpeed};

struct ShortenedRow {
    int kind;
    std::span<const State> states;
};

// A span only points at its states, so these need arrays of their own that last as long as the
// table.
constexpr State kParalysed[]{State::Paralysed};
constexpr State kBound[]{State::Bound};
constexpr State kSkillBound[]{State::SkillBound};
constexpr State kTaunting[]{State::Taunting};
constexpr State kPoisoned[]{State::Poisoned};
constexpr State kUnhealable[]{State::Unhealable};
constexpr State kConfused[]{State::Confused};

constexpr ShortenedRow kShortened[] = {
    {K::EndParalysis, kParalysed},    {K::EndBind, kBound},        {K::EndSkillBind, kSkillBound},
    {K::EndTaunt, kTaunting},         {K::EndPoison, kPoisoned},   {K::EndHalving, kHalved},
    {K::EndHealingBind, kUnhealable}, {K::EndConfusion, kConfused}};

// A kind that is not in the table gives an empty span, for which hasStateToShorten answers no.
std::span<const State> shortenedBy(int kind) {
    const auto* const row = std::ranges::find(kShortened, kind, &ShortenedRow::kind);
    return row == std::end(kShortened) ? std::span<const State>() : row->states;
}

// Kinds and states of avoidance run in parallel: the kind two after FirstAvoidance belongs to the
// state two after Avoiding. Both enumerations have to keep the same order.
State avoidanceState(int kind) {
    return static_cast<State>(static_cast<int>(State::Avoiding) + kind - K::FirstAvoidance);
}

// Draws anew with each call, so it should be asked once for each target. An effect without a rate
// has a chance of 1.
bool wins(EffectUse& use) {
    return use.fight.random.happens(use.effect.rate.value_or(1));
}

// Reads the remaining ticks from the target, so the time must be set before this is called.
void tellBegin(EffectUse& use, const Fighter& target, State state,
               Poisoning poisoning = Poisoning::First) {
    use.fight.tell({.kind = EventKind::StateBegins,
                    .by = use.user.id,
                    .who = target.id,
                    .value = static_cast<int>(state),
                    .detail = target.states.ticks[static_cast<size_t>(state)],
                    .cause = static_cast<int>(poisoning)});
}

void setTime(EffectUse& use, Fighter& target, State state, bool adds) {
    int& ticks = target.states[state];
    // Summed in 64 bits so that the sum cannot overflow before it is limited: 3900 left and 200
    // more give 3960. Where times do not add up the new one counts even if it is shorter, so 500
    // left and 100 new give 100.
    ticks = static_cast<int>(
        std::min<int64_t>(kMostTicks, static_cast<int64_t>(adds ? ticks : 0) + use.effect.ticks));
    tellBegin(use, target, state);
}

// The longest stands first.
template <class Entry>
void insertByTime(std::vector<Entry>& entries, const Entry& entry) {
    // Stops at the first entry that is strictly shorter, so one of equal length goes behind those
    // already there. longest() relies on this order and reads only the front.
    const auto place = std::ranges::find_if(
        entries, [&entry](const Entry& each) { return each.ticks < entry.ticks; });
    entries.insert(place, entry);
}

template <class Entry>
int longest(const std::vector<Entry>& entries) {
    return entries.empty() ? 0 : entries.front().ticks;
}

void addPoisons(EffectUse& use, Fighter& target) {
    // Asked before anything is added, as afterwards the list would no longer tell a first poison
    // from a further one.
    const Poisoning poisoning =
        target.states.poisons.empty() ? Poisoning::First : Poisoning::Further;
    // One effect can add several poisons, each an entry of its own, until the list is full. With a
    // count of 3 and room for one, one is added.
    for (int i = 0; i < use.effect.count && canBePoisoned(target); ++i) {
        insertByTime(target.states.poisons,
                     {std::min(use.effect.ticks, kMostTicks), use.effect.coefficient});
    }
    target.states[State::Poisoned] = longest(target.states.poisons);
    tellBegin(use, target, State::Poisoned, poisoning);
}

void halve(EffectUse& use, Fighter& target) {
    for (const int status : use.effect.statuses) {
        // Numbers outside the list are passed over; a 0 would otherwise read in front of the
        // array.
        if (status >= 1 && status <= static_cast<int>(std::size(kHalved))) {
            setTime(use, target, kHalved[status - 1], true);
        }
    }
    sumUpRaises(use.fight);
}

void throwOut(EffectUse& use, Fighter& target) {
    // Lasts at least one second, even if the effect names fewer ticks, and takes the place of any
    // time that was left. It is told as FliesOut, not as the beginning of a state.
    target.states[State::Out] = std::clamp(use.effect.ticks, TICKS_PER_SECOND, kMostTicks);
    target.killer = use.user.id;
    target.action = Action::FliesOut;
    use.fight.tell({.kind = EventKind::FliesOut, .by = use.user.id, .who = target.id});
    startAnew(use.fight, target, {{.kind = MotionKind::ThrownOut}});
}

void give(EffectUse& use, const StateRow& row, Fighter& target) {
    switch (row.kind) {
    case K::Poison: addPoisons(use, target); break;
    case K::HalveValues: halve(use, target); break;
    case K::ThrowOut: throwOut(use, target); break;
    default: setTime(use, target, row.state, row.adds); break;
    }
    if (row.kind == K::Bind) {
        // Being bound also costs the fighter what his timers had gathered, and he starts anew with
        // the tired motion.
        std::ranges::fill(target.timers, 0);
        startAnew(use.fight, target, {{.kind = MotionKind::Tired}});
    }
    if (row.state == State::SkillBound) {
        use.fight.count(target.id, FighterCount::SkillBinds);
    }
}

// Counts for the target and for the captain of his team. Kinds with number 0 share the first
// place. Who gave and who took is counted only between enemies, and not for taunts.
void countState(EffectUse& use, const StateRow& row, Fighter& target) {
    FightState& fight = use.fight;
    const auto number = static_cast<size_t>(row.number);
    ++target.log.states[number];
    if (fight.hasCaptain(target.team)) {
        ++fight[CAPTAINS[target.team]].log.states[number];
    }
    if (row.kind != K::Taunt && use.user.team != target.team) {
        fight.count(use.user.id, FighterCount::StatesGiven);
        fight.count(target.id, FighterCount::StatesTaken);
    }
}

// A new taunt ends those of everybody else in the team, also if it fails.
void endOtherTaunts(EffectUse& use) {
    const std::optional<Team> team = use.team();
    if (!team) {
        return;
    }
    for (const FighterId id : use.fight.everybody(*team)) {
        // The new targets keep what is left of their own taunt, because the new time is added to
        // it.
        if (!use.targets.contains(id)) {
            use.fight[id].states[State::Taunting] = 0;
        }
    }
}

void clearStates(States& states) {
    // The ban on healing outlasts the clearing, so its time is saved before all are set to 0 and
    // put back afterwards.
    const int unhealable = states[State::Unhealable];
    states.ticks.fill(0);
    states[State::Unhealable] = unhealable;
    states.poisons.clear();
    states.healings.clear();
    states.avoidChances.fill(0);
}

template <class Entry>
void passEntries(std::vector<Entry>& entries) {
    // All entries lose the same, so the longest stays first without sorting again.
    for (Entry& entry : entries) {
        --entry.ticks;
    }
    std::erase_if(entries, [](const Entry& entry) { return entry.ticks <= 0; });
}

// A shield takes its points with it and is told as gone before the end of the state is told. Both
// running out and being shortened lead here.
void endState(FightState& fight, Fighter& fighter, State state) {
    if (state == State::Shield) {
        fighter.states.shieldPoints = 0;
        fight.tell({.kind = EventKind::ShieldGone, .who = fighter.id});
    }
    fight.tell({.kind = EventKind::StateEnds, .who = fighter.id, .value = static_cast<int>(state)});
}

}  // namespace

// Asked when a skill picks its targets, and again for each poison that is added.
bool canBePoisoned(const Fighter& fighter) {
    return fighter.states.poisons.size() < States::MOST_POISONS;
}

bool hasStateToShorten(const Fighter& fighter, int kind) {
    return std::ranges::any_of(shortenedBy(kind),
                               [&fighter](State state) { return fighter.has(state); });
}

bool avoids(FightState& fight, const Fighter& fighter, int avoidance) {
    // An avoidance of 0 means that the effect cannot be avoided. Without the state or with a
    // chance of 0 nothing is drawn, so the random numbers stay where they are.
    if (avoidance == 0 || !fighter.has(avoidanceState(avoidance))) {
        return false;
    }
    const float chance =
        fighter.states.avoidChances[static_cast<size_t>(avoidance - K::FirstAvoidance)];
    return chance > 0 && fight.random.happens(chance);
}

void giveState(EffectUse& use) {
    const StateRow& row = *std::ranges::find(kGiven, use.effect.kind, &StateRow::kind);
    if (row.kind == K::Taunt) {
        endOtherTaunts(use);
    }
    eachTarget(use, [&](Fighter& target) {
        const bool isSpared = target.hasResisted || target.hasAvoided;
        const bool hasRoom = row.kind != K::Poison || canBePoisoned(target);
        // The order decides who draws. Someone who resisted a Bind does not draw at all; someone
        // who resisted a ThrowOut does draw, which moves the random numbers on, but the last
        // condition still spares him.
        if (hasRoom && (!isSpared || row.drawsForAll) && wins(use) && !isSpared) {
            give(use, row, target);
            countState(use, row, target);
            touch(use, target);
        }
    });
}

void shortenState(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (!hasStateToShorten(target, use.effect.kind)) {
            return;
        }
        for (const State state : shortenedBy(use.effect.kind)) {
            int& ticks = target.states[state];
            if (ticks > 0) {
                // Stops at 0: 100 ticks left and 300 taken off give 0, and the end of the state is
                // told at once.
                ticks = std::max(0, ticks - use.effect.ticks);
                use.fight.tell({.kind = EventKind::StateShortened,
                                .by = use.user.id,
                                .who = target.id,
                                .value = static_cast<int>(state)});
                if (ticks == 0) {
                    endState(use.fight, target, state);
                }
            }
            // The entries lose the same time as the state, so that the ticks of the state still
            // match the longest poison.
            if (state == State::Poisoned) {
                for (PoisonEntry& poison : target.states.poisons) {
                    poison.ticks -= use.effect.ticks;
                }
                std::erase_if(target.states.poisons,
                              [](const PoisonEntry& poison) { return poison.ticks <= 0; });
            }
        }
        touch(use, target);
    });
    // Among the states shortened may be a halving, whose end changes the fighter's values.
    sumUpRaises(use.fight);
}

void giveStance(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (wins(use)) {
            // Factor and time are both replaced, so the newest stance counts alone.
            target.states.counterFactor = use.effect.coefficient;
            setTime(use, target, State::Countering, false);
            touch(use, target);
        }
    });
}

void healOverTime(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (wins(use)) {
            // Healings run side by side, each with its own value and interval; the 0 is the time
            // it has waited so far.
            insertByTime(target.states.healings, {std::min(use.effect.ticks, kMostTicks),
                                                  use.effect.periodTicks, 0, use.effect.value});
            target.states[State::Healing] = longest(target.states.healings);
            tellBegin(use, target, State::Healing);
            touch(use, target);
        }
    });
}

void giveShield(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        // No draw is made. Time and points take the place of the old ones and do not add up, and a
        // negative value gives a shield of 0 points.
        target.states[State::Shield] = use.effect.ticks;
        target.states.shieldPoints = std::max(0, use.effect.value);
        use.fight.tell({.kind = EventKind::ShieldUp, .by = use.user.id, .who = target.id});
        touch(use, target);
    });
}

void giveAvoidance(EffectUse& use) {
    const State state = avoidanceState(use.effect.kind);
    const auto index = static_cast<size_t>(use.effect.kind - K::FirstAvoidance);
    eachTarget(use, [&](Fighter& target) {
        if (wins(use)) {
            // The better chance wins while the times add up: 0.3 for 100 ticks and then 0.5 for
            // 200 give 0.5 for 300. With no ticks the target is only marked as touched.
            if (use.effect.ticks > 0) {
                float& chance = target.states.avoidChances[index];
                chance = std::max(chance, use.effect.coefficient);
                setTime(use, target, state, true);
            }
            touch(use, target);
        }
    });
}

void putFirst(EffectUse& use) {
    constexpr double kAhead = 1'000'000;
    // Each use may double the timers, so they need a limit.
    constexpr double kMost = 1e15;
    const FighterId first = nextToAct(use.fight, false);
    if (first == NOBODY) {
        return;
    }
    // Read once before anybody moves, so that all targets are measured against the same leader.
    const double head = std::trunc(use.fight[first].largestTimer());
    bool hasMoved = false;
    eachTarget(use, [&](Fighter& target) {
        if (wins(use)) {
            // With a leader at 900 and a target at 400, all timers of the target become 1001300.
            // As his own timer is part of the sum, targets keep their order among themselves below
            // the limit.
            const double timer = std::trunc(target.largestTimer() + head + kAhead);
            std::ranges::fill(target.timers, std::min(timer, kMost));
            growTimers(target);
            touch(use, target);
            hasMoved = true;
        }
    });
    if (hasMoved) {
        // Sorted once after all have moved, and not at all if no draw succeeded.
        sortOrder(use.fight);
    }
}

void passStates(FightState& fight, Fighter& fighter) {
    States& states = fighter.states;
    // Someone who has fallen loses his states here. For someone who is held they stay, and their
    // time stands still.
    if (fighter.hasFallen()) {
        clearStates(states);
        return;
    }
    if (fighter.isHeld) {
        return;
    }
    passEntries(states.poisons);
    passEntries(states.healings);
    bool isHalvingOver = false;
    for (size_t i = 0; i < STATES; ++i) {
        // A state with 0 ticks is not running and is left alone; one with 1 tick ends in this
        // pass.
        if (states.ticks[i] > 0 && --states.ticks[i] == 0) {
            const auto state = static_cast<State>(i);
            isHalvingOver |= std::ranges::find(kHalved, state) != std::end(kHalved);
            // Relies on the avoidance states being the last of the enumeration. The chance has to
            // go with the state, or giveAvoidance would weigh a later, lower one against it.
            if (i >= static_cast<size_t>(State::Avoiding)) {
                states.avoidChances[i - static_cast<size_t>(State::Avoiding)] = 0;
            }
            endState(fight, fighter, state);
        }
    }
    // Summed up once at the end, even if several halvings run out in the same tick.
    if (isHalvingOver) {
        sumUpRaises(fight);
    }
}

void passHealings(FightState& fight, Fighter& fighter) {
    if (fighter.hasFallen() || fighter.isHeld) {
        return;
    }
    for (HealingEntry& healing : fighter.states.healings) {
        // The wait grows only for entries with an interval and a value. With an interval of 20 the
        // first healing comes at the 20th call and the next at the 40th, if the entry lasts that
        // long.
        if (healing.interval > 0 && healing.value > 0 && ++healing.waited >= healing.interval) {
            healing.waited = 0;
            heal(fight, fighter, healing.value, NOBODY);
        }
    }
}

}  // namespace arenafight
