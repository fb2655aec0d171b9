/*
 * Answers whether battle states are in force, whether their turns, coefficients and values fit
 * what a condition asks, and how many each side has. Plain presence goes through isThere(), which
 * looks first at the counters that characters keep themselves and then at the shared status in
 * field.status. Questions about numbers go through askAsGiven(), where askState() or askEnemies()
 * gives optional answers and combine() joins those of askState(). An empty answer means that there
 * was nothing to judge, and hasStatesAsGiven() takes it for a no. The battle is read as const
 * throughout.
 */
#include "battle/skills/StateConditions.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <optional>

#include "battle/actors/Battle.h"
#include "battle/data/StateQuery.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

using Result = std::optional<bool>;

// What characters keep themselves, under numbers of their own.
struct OwnState {
    StateKind kind;
    Team team;
    // A pointer to the member with the turns, so that one search in isThere() can read a different
    // counter for each kind.
    int CharacterAbnormalState::*turns;
};
constexpr std::array kOwnStates{
    OwnState{StateKind::Charm, Team::Enemies, &CharacterAbnormalState::amoramTurns},
    OwnState{StateKind::CharmLock, Team::Enemies, &CharacterAbnormalState::amoramLockedTurns},
    OwnState{StateKind::EnemyGuts, Team::Enemies, &CharacterAbnormalState::gutsTurns},
    OwnState{StateKind::Counter, Team::Enemies, &CharacterAbnormalState::counterTurns},
    OwnState{StateKind::BountyHead, Team::Enemies, &CharacterAbnormalState::bountyHeadTurns},
    OwnState{StateKind::SkillBind, Team::Allies, &CharacterAbnormalState::skillBindTurns},
    OwnState{StateKind::Paralysis, Team::Allies, &CharacterAbnormalState::paralyzeTurns},
    OwnState{StateKind::Bind, Team::Allies, &CharacterAbnormalState::bindTurns},
    OwnState{StateKind::LeaderSkillBind, Team::Allies,
             &CharacterAbnormalState::leaderSkillBindTurns},
};

// The table of own counters comes first and returns at once, so for a kind listed there neither
// the switch nor the shared status is asked.
bool isThere(const Battle& battle, StateKind kind) {
    const BattleField& field = battle.field;
    const auto own = std::ranges::find(kOwnStates, kind, &OwnState::kind);
    if (own != kOwnStates.end()) {
        return field.party(own->team).find([own](const Actor& actor) {
            // Enemies have to stand, while for allies it is enough that they are not blown away.
            const bool counts =
                own->team == Team::Enemies ? actor.isStanding() : !actor.isBlownAway();
            return counts && actor.abnormalState.*(own->turns) > 0;
        });
    }
    switch (kind) {
    case StateKind::Faint:
        return field.allies.find(
            [](const Actor& ally) { return !ally.isBlownAway() && ally.abnormalState.fainted; });
    case StateKind::ComboBarrier:
        return field.enemies.find([](const Actor& enemy) {
            // A broken barrier comes back with the next turn.
            return enemy.isStanding() && enemy.abnormalState.barrier.turns > 0;
        });
    case StateKind::Delay:
    case StateKind::DeadlyPoison:
    case StateKind::Formidable:
    case StateKind::EnemyParalysis:
        return field.enemies.find([&](const Actor& enemy) {
            return enemy.isStanding() && suffersFrom(field, enemy, kind);
        });
    // This kind is read from the entry of TurnDamage: it is there when that state is in force and
    // has its duplication flag set.
    case StateKind::DoubleTurnDamage: {
        const AbnormalState& state = field.status.state(StateKind::TurnDamage);
        return state.isInForce() && state.isDuplication;
    }
    // Some hold through an immunity to all but a few, too.
    case StateKind::NoDelay:
    case StateKind::NoPoison:
    case StateKind::NoDeadlyPoison:
    case StateKind::NoDefenseDown:
    case StateKind::NoDamageUpPoison:
        // Unlike for the kinds above, it is not asked here whether the enemy stands.
        return field.enemies.find(
            [&](const Actor& enemy) { return suffersFrom(field, enemy, kind); });
    default: break;
    }
    // A kind also counts as there when the one that infoOf() names as its equal is in force.
    return field.status.isInForce(kind) || field.status.isInForce(infoOf(kind).same);
}

// Coefficients within so much of a bound count as equal to it.
constexpr double kTolerance = 1.0 / (1 << 23);

// Without any bound the answer is empty and not true, so that combine() leaves the number out.
// Both bounds are inclusive, and the tolerance widens each: with a least of 1.5 and kTolerance,
// 1.4999999 still passes and 1.499999 does not.
Result isWithin(const StateQuery::Range& range, double value, double tolerance = 0) {
    if (!range.least && !range.most) {
        return std::nullopt;
    }
    return (!range.least || value >= *range.least - tolerance) &&
           (!range.most || value <= *range.most + tolerance);
}

// The start is also the floor and the result for an empty list: from 0, the list {-1} gives 0.
double greatest(const std::vector<double>& values, double start) {
    return std::accumulate(values.begin(), values.end(), start,
                           [](double one, double other) { return std::max(one, other); });
}

double coefficientOf(const TeamStatus& status, const AbnormalState& state) {
    switch (state.abnormalState) {
    case StateKind::AttackUp:
    case StateKind::AttributeInfluence:
    case StateKind::SecondAttackUp:
    case StateKind::SecondAttributeInfluence:
        // By match the best of the list counts. An empty list gives 0, which askState() passes
        // over.
        return state.isByMatch() ? greatest(state.conditionCoefficients, 0) : state.coefficient;
    case StateKind::SlotFactorUp:
    case StateKind::SecondSlotFactorUp:
        // A filled list goes before the question of matches, and the single coefficient competes
        // with it: 1.5 with the list {1, 2} gives 2.
        if (!state.coefficients.empty()) {
            return std::max<double>(state.coefficient,
                                    *std::ranges::max_element(state.coefficients));
        }
        return state.isByMatch() ? greatest(state.conditionCoefficients, 0) : state.coefficient;
    // It depends on a second state: a coefficient of 0.5 with a cut of 0.25 gives 1.75. Without
    // turns left on the cut it is a neutral 1.
    case StateKind::EnemyDamageCutToAttack: {
        const AbnormalState& cut = status.state(StateKind::EnemyDamageCut);
        return cut.turn > 0 ? state.coefficient + cut.coefficient + 1 : 1;
    }
    default: return state.coefficient;
    }
}

// What slots are worth at their best, for who may be spared bad ones.
double coefficientFor(const Battle& battle, const AbnormalState& state, const Actor& ally) {
    // Here the list alone decides, other than in coefficientOf(): a coefficient of 3 with the list
    // {1, 2} gives 2 here and 3 there.
    if (state.abnormalState == StateKind::SlotFactorUp && !state.coefficients.empty() &&
        !state.isByMatch()) {
        return *std::ranges::max_element(state.coefficients);
    }
    if (state.abnormalState != StateKind::SlotFactorChange || state.isDebuff) {
        return coefficientOf(battle.field.status, state);
    }
    const bool isSpared = isUnder(battle.field, ally, StateKind::NoBadSlots);
    double best = 0;
    for (const float each : state.coefficients) {
        // Entries of zero or less are skipped, and a spared ally gets at least 1 from any other.
        // The list {0.5, 0} gives 1 for him and 0.5 for the rest, while {0} gives 0 for both.
        best = each > 0 ? std::max<double>(best, isSpared ? std::max(1.0f, each) : each) : best;
    }
    return best;
}

// Turns, coefficient and value, as far as the condition asks for them.
using Results = std::array<Result, 3>;

// Writes only those answers for which the state has a number to judge and leaves the others as
// they came. A state that is not in force or has 0 turns changes nothing.
void askState(const TeamStatus& status, const StateQuery& query, StateKind kind, Results& results) {
    const AbnormalState& state = status.state(kind);
    if (!state.isInForce() || state.turn == 0) {
        return;
    }
    // A negative turn gets past the check above but gives no turns to compare. The answer then
    // stays empty, which leaves it out instead of failing the condition.
    if (state.turn > 0 && kind != StateKind::CountedDamageCut && state.hpCondition == 0) {
        results[0] = isWithin(query.turns, state.turn);
    }
    if (const double coefficient = coefficientOf(status, state); coefficient > 0) {
        results[1] = isWithin(query.coefficient, coefficient, kTolerance);
    }
    if (state.value > 0 && kind != StateKind::SlotFactorUp &&
        kind != StateKind::SecondSlotFactorUp) {
        results[2] = isWithin(query.value, static_cast<double>(state.value));
    }
}

// Turns of a state that enemies keep themselves: of one that fits, or the most of all.
Result askEnemies(const Battle& battle, const StateQuery& query, StateKind kind) {
    int longest = 0;
    bool fits = false;
    battle.field.enemies.each([&](const Actor& enemy) {
        if (!enemy.isOnField()) {
            return;
        }
        const CharacterAbnormalState& own = enemy.abnormalState;
        // The last branch reads the barrier for any kind not named before it, so a further kind
        // sent here by askAsGiven() needs a branch of its own.
        const int turns = kind == StateKind::DeadlyPoison     ? own.deadlyPoisonTurns
                          : kind == StateKind::EnemyGuts      ? own.gutsTurns
                          : kind == StateKind::EnemyParalysis ? own.enemyParalyzeTurns
                          : own.barrier.isUp()                ? own.barrier.turns
                                                              : 0;
        longest = std::max(longest, turns);
        // Comparing with true makes an empty answer count as no fit, so without bounds on the
        // turns no enemy fits.
        fits = fits || (turns > 0 && isWithin(query.turns, turns) == true);
    });
    // With enemies at 2 and 5 turns and a most of 3, the longest gives false, because 5 is judged.
    // Without isLongest the 2 is enough for true.
    if (query.isLongest) {
        return longest > 0 ? isWithin(query.turns, longest) : std::nullopt;
    }
    return fits ? Result(true) : std::nullopt;
}

// Empty answers are skipped, and if all are empty so is the result. Empty, true and false together
// give false when all are needed, and true otherwise.
Result combine(const Results& results, bool needsAll) {
    Result combined;
    for (const Result& each : results) {
        if (each) {
            combined = !combined ? *each : needsAll ? *combined && *each : *combined || *each;
        }
    }
    return combined;
}

Result askAsGiven(const Battle& battle, const StateQuery& query, StateKind kind) {
    const bool isAnd = query.needsAllNumbers;
    const TeamStatus& status = battle.field.status;
    Results results;
    switch (kind) {
    case StateKind::DeadlyPoison:
    case StateKind::EnemyGuts:
    case StateKind::EnemyParalysis:
    case StateKind::ComboBarrier: return askEnemies(battle, query, kind);
    case StateKind::AilmentDamageUp: {
        askState(status, query, kind, results);
        const Result first = combine(results, isAnd);
        if (first == true) {
            return first;
        }
        // The second state is asked only when the first does not fit. Its answer then replaces the
        // first, even if it is false, and only an empty one falls back to it.
        const Result second = askAsGiven(battle, query, StateKind::SecondAilmentDamageUp);
        return second ? second : first;
    }
    case StateKind::Burn:
        askState(status, query, kind, results);
        // Both write into the same answers, so where SuperBurn has a number to judge, its answer
        // replaces that of Burn.
        askState(status, query, StateKind::SuperBurn, results);
        return combine(results, isAnd);
    default: askState(status, query, kind, results); return combine(results, isAnd);
    }
}

}  // namespace

bool hasStates(const Battle& battle, std::span<const int> states, bool needsAll) {
    const auto test = [&](int state) { return isThere(battle, static_cast<StateKind>(state)); };
    // For an empty list this is true if all are needed and false if one is enough.
    return needsAll ? std::ranges::all_of(states, test) : std::ranges::any_of(states, test);
}

bool hasStates(const Battle& battle, const Arguments& arguments) {
    return hasStates(battle, arguments.integers("badstates"), arguments.has("is_evaluate_and"));
}

bool hasStatesAsGiven(const Battle& battle, const StateQuery& query) {
    const auto test = [&](StateKind state) { return askAsGiven(battle, query, state) == true; };
    // The check of hasList comes first because an empty list would pass when all states are
    // needed.
    return query.hasList && (query.needsAllStates ? std::ranges::all_of(query.states, test)
                                                  : std::ranges::any_of(query.states, test));
}

bool hasStrongState(const Battle& battle, const Actor& ally, const Arguments& arguments) {
    const Bounds coefficient = Bounds::comparisons(arguments, "coefficient_");
    const Bounds value = Bounds::comparisons(arguments, "value_");
    return std::ranges::any_of(arguments.integers("badstates"), [&](int number) {
        const AbnormalState& state = battle.field.status.state(static_cast<StateKind>(number));
        // Only states with turns above 0 count here. Either bound is enough, and one that is empty
        // is passed over so that it cannot decide anything.
        return state.turn > 0 &&
               ((!coefficient.isEmpty() &&
                 coefficient.holds(coefficientFor(battle, state, ally))) ||
                (!value.isEmpty() && value.holds(static_cast<double>(state.value))));
    });
}

bool isStrengthened(const Battle& battle) {
    const auto isThere = [&battle](StateKind kind) {
        const AbnormalState& state = battle.field.status.state(kind);
        // The entry must also carry the very kind that was asked for.
        return state.isInForce() && state.turn != 0 && state.abnormalState == kind;
    };
    // On top of the usual ones those that double others.
    return std::ranges::any_of(strengtheningStates(), isThere) ||
           isThere(StateKind::SecondAttackUp) || isThere(StateKind::SecondSlotFactorUp) ||
           isThere(StateKind::SecondAttributeInfluence);
}

StateCounts countStates(const TeamStatus& status) {
    StateCounts counts{.good = countAdvantages(status)};
    for (const AbnormalState& state : status.states) {
        const StateInfo& info = infoOf(state.abnormalState);
        // A state whose side is neither Party nor Enemies, such as StateSide::Enemy, adds to
        // neither number.
        if (state.isInForce() && info.kind != StateKind::None) {
            counts.allies += info.side == StateSide::Party;
            counts.enemies += info.side == StateSide::Enemies;
        }
    }
    return counts;
}

StateCounts stateCounts(const Battle& battle) {
    // Noted counts go first, so that a condition is not swayed by what the running skill has
    // already set or ended. Without them the states are counted afresh.
    const auto& noted = battle.memory.stateCountsBeforeSkill;
    return noted ? *noted : countStates(battle.field.status);
}

}  // namespace Quest
