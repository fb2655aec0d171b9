/*
 * Carries out the skill effects that raise states, move them to a second form, open them for
 * another raise or weaken cuts in damage. The kinds mostly come from the run's arguments, and each
 * state is looked up in run.status and changed in place. With isAsked set, a handler tells whether
 * it would do something and leaves those states alone. The pile-up fields tie the handlers
 * together: expandBuffs makes room for one more increaseBuffs, and doubleBuffs leaves a state that
 * counts as fully raised.
 */
#include <algorithm>
#include <optional>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/StateLists.h"
#include "battle/skills/StateRaise.h"

namespace Quest {
namespace {

std::optional<Raise> raiseOf(const Arguments& arguments) {
    using Kind = Raise::Kind;
    const struct {
        const char* key;
        Raise raise;
        const char* limit;
    } rows[] = {
        {"plus_coefficient", {Kind::Add}, ""},
        {"fixed_coefficient", {Kind::SetTo}, ""},
        {"multiple_coefficient", {Kind::Multiply}, "limit_coefficient"},
        {"plus_value", {Kind::Add, 0, 0, true}, ""},
        {"fixed_value", {Kind::SetTo, 0, 0, true}, ""},
        {"multiple_value", {Kind::Multiply, 0, 0, true}, "limit_value"},
    };
    // The first key with any text wins, so plus_coefficient goes before all the others, and a text
    // of "0" still picks its row. Raise reads its limit only for Multiply, so what the empty key
    // gives in the other rows has no effect.
    for (const auto& row : rows) {
        if (!arguments.text(row.key).empty()) {
            Raise raise = row.raise;
            raise.amount = arguments.number(row.key);
            raise.limit = arguments.number(row.limit);
            return raise;
        }
    }
    return std::nullopt;
}

// States that cut damage and were lowered already are left alone.
bool isLowered(const AbnormalState& state) {
    return state.reductionDecreaseState != 0 &&
           (state.abnormalState == StateKind::DamageCut ||
            state.abnormalState == StateKind::Evasion || state.abnormalState == StateKind::Parry);
}

// Wider than the kinds in isLowered: the enemies' cuts and the counted one can be weakened too.
bool cutsDamage(StateKind kind) {
    switch (kind) {
    case StateKind::DamageCut:
    case StateKind::Evasion:
    case StateKind::EnemyEvasion:
    case StateKind::EnemyDamageCut:
    case StateKind::Parry:
    case StateKind::EnemyParry:
    case StateKind::CountedDamageCut: return true;
    default: return false;
    }
}

}  // namespace

bool increaseBuffs(EffectRun& run) {
    const std::optional<Raise> raise = raiseOf(run.arguments);
    const std::vector<int> covered = run.arguments.integers("badstates");
    bool isRaised = false;
    for (const StateKind kind : withSecond(run.arguments.integers("target_abnormal_types"))) {
        AbnormalState& state = run.status.state(kind);
        if (raise && !isLowered(state) && coversAnyOf(state, covered)) {
            // When only asked, a copy is raised. The answer then comes from the same rules as the
            // real raise, while the state keeps its numbers.
            AbnormalState raised = state;
            isRaised |= raiseState(run.isAsked ? raised : state, *raise);
        }
    }
    return isRaised;
}

// A state moves on to a kind that comes on top of a new one of the old kind.
bool doubleBuffs(EffectRun& run) {
    bool isDoubled = false;
    for (const StateKind kind : withAlike(run.arguments.integers("badstates"))) {
        const StateKind other = secondOf(kind);
        // A turn below 0 counts as something to move, since only 0 is turned down, but it doesn't
        // block the second place, which is taken only by a turn above 0.
        if (other == StateKind::None || run.status.state(kind).turn == 0 ||
            run.status.state(other).turn > 0) {
            continue;
        }
        isDoubled = true;
        if (run.isAsked) {
            continue;
        }
        AbnormalState moved = run.status.state(kind);
        moved.abnormalState = other;
        // Closed to further raises: mayPileUp finds 4 < 2 false, and 4 < 4 as well should
        // expandBuffs open the state later.
        moved.pileUpCount = PILED_UP;
        moved.pileupExpand = false;
        moved.ignoreObliterate = false;
        moved.doubleStateCoefficient = run.arguments.number("coefficient");
        run.status.state(other) = std::move(moved);
        // It goes on there: nothing ends with it.
        run.status.state(kind) = AbnormalState();
        // Set after the reset, which would wipe it. The reset itself has to follow the copy into
        // moved, or the numbers would be lost.
        run.status.state(kind).obliterateRequested = true;
        run.outcome.entries.push_back(StateChange{kind, nullptr, false});
        beginState(run.battle, other, run.outcome);
    }
    return isDoubled;
}

bool expandBuffs(EffectRun& run) {
    bool isExpanded = false;
    for (const int code : run.arguments.integers("badstates")) {
        const StateKind kind = infoOf(static_cast<StateKind>(code)).kind;
        // A code for AilmentDamageUp expands one state at most: the second kind gets its turn only
        // when the first isn't in force.
        AbnormalState& state = run.status.state(standingFor(run.status, kind));
        if (state.isInForce() && !state.pileupExpand && !isLowered(state)) {
            isExpanded = true;
            if (!run.isAsked) {
                // This lifts the bound in mayPileUp from 2 to PILED_UP, so a state raised once,
                // with a count of 2, can be raised again.
                state.pileupExpand = state.pileUpRequested = true;
            }
        }
    }
    return isExpanded;
}

bool weakenCuts(EffectRun& run) {
    const std::vector<int> codes = run.arguments.integers("badstates");
    const std::vector<double> amounts = run.arguments.numbers("coefficients");
    bool isWeaker = false;
    const auto weaken = [&](StateKind kind, double amount) {
        AbnormalState& state = run.status.state(kind);
        // Only a running state that was neither raised, expanded nor lowered before is weakened.
        // The mark set below bars a second weakening, and for the kinds in isLowered also a later
        // raise or expansion.
        if (cutsDamage(kind) && state.turn > 0 && state.pileUpCount == 0 && !state.pileupExpand &&
            state.reductionDecreaseState == 0) {
            isWeaker = true;
            if (!run.isAsked) {
                state.reductionDecreaseState = 1;
                // The cut ends at 0 and doesn't turn negative: 0.3 less 0.5 gives 0.
                state.coefficient = std::max(0.0, state.coefficient - amount);
            }
        }
    };
    for (size_t i = 0; i < codes.size(); ++i) {
        const StateInfo& info = infoOf(static_cast<StateKind>(codes[i]));
        // A code without an amount of its own takes 0 off, yet its state is still marked as
        // lowered.
        const double amount = i < amounts.size() ? amounts[i] : 0;
        weaken(info.kind, amount);
        // If the list names CountedDamageCut further on, the mark from this call keeps it from
        // being lowered twice.
        if (info.kind == StateKind::DamageCut) {
            weaken(StateKind::CountedDamageCut, amount);
        }
    }
    return isWeaker;
}

bool strengthenStoredTap(EffectRun& run) {
    if (run.isAsked) {
        return mayKeepBack(run.battle) || giveState(run);
    }
    // The order decides: the effect is kept back if it can be, else the state is given anew, and
    // only when that fails too is the standing one made stronger.
    if (keepBack(run.battle, run.effect, run.outcome)) {
        return true;
    }
    AbnormalState& state = run.status.state(StateKind::StoredLastTap);
    if (giveState(run)) {
        // It waits for a last tap, however many turns that takes.
        state.turnFrozen = true;
        return true;
    }
    if (!run.arguments.has("coefficient") || state.coefficient >= state.maxCoefficient) {
        return false;
    }
    // With 2.5 stored, 1 to add and a maximum of 3, the result is 3. A state already at its
    // maximum was turned away above, so the effect then reports that it did nothing.
    state.coefficient =
        std::min(state.coefficient + run.arguments.number("coefficient"), state.maxCoefficient);
    state.multiLastTapEnhanceRequested = true;
    return true;
}

}  // namespace Quest
