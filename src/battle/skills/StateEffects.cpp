#include <algorithm>
#include <array>

#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Damage.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

Team sideOf(const EffectRun& run) {
    return static_cast<Team>(run.arguments.integer("target_team"));
}

// What characters keep themselves goes by the same numbers.
struct OwnedState {
    StateKind kind;
    Counter counter;
};
constexpr std::array OWNED{
    OwnedState{StateKind::DeadlyPoison, Counter::DeadlyPoison},
    OwnedState{StateKind::EnemyGuts, Counter::Guts},
    OwnedState{StateKind::Counter, Counter::Strike},
    OwnedState{StateKind::ComboBarrier, Counter::Barrier},
    OwnedState{StateKind::Charm, Counter::Charm},
    OwnedState{StateKind::CharmLock, Counter::CharmLock},
    OwnedState{StateKind::EnemyParalysis, Counter::EnemyParalysis},
};

void shortenOwned(EffectRun& run, StateKind kind, int turns) {
    const auto owned = std::ranges::find(OWNED, kind, &OwnedState::kind);
    if (owned == OWNED.end()) {
        return;
    }
    run.field.enemies.each([&](Actor& enemy) {
        if (turnsOf(enemy, owned->counter) > 0) {
            if (turns > 0) {
                relieve(run.battle, enemy, owned->counter, turns, run.outcome);
            } else {
                free(run.battle, enemy, owned->counter, run.outcome);
            }
        }
    });
}

// These only ever end whole.
bool countsNoTurns(const AbnormalState& state) {
    return state.hpCondition > 0 || state.abnormalState == StateKind::CountedEvasion ||
           state.abnormalState == StateKind::StoredLastTap ||
           state.abnormalState == StateKind::CountedDamageCut;
}

void cancelOne(EffectRun& run, StateKind kind, int turns) {
    const AbnormalState& state = run.status.state(kind);
    const bool isSpared = state.ignoreObliterate || (!run.isAllys() && state.versus) ||
                          (turns > 0 && countsNoTurns(state)) || kind == StateKind::CountedSkills;
    if (isSpared) {
        return;
    }
    if (turns > 0) {
        shortenState(run.battle, kind, turns, run.outcome);
    } else if (state.isInForce()) {
        endState(run.battle, kind, run.outcome);
    }
    shortenOwned(run, kind, turns);
}

}  // namespace

bool giveState(EffectRun& run) {
    return setState(run.battle, run.user, run.effect, run.outcome);
}

bool giveGuts(EffectRun& run) {
    if (!run.isAllys()) {
        run.user.abnormalState.gutsTurns = static_cast<int>(run.arguments.number("turn"));
        run.outcome.entries.push_back(StateChange{StateKind::EnemyGuts, &run.user, true});
        return true;
    }
    constexpr const char* LEAST = "greater_than_or_equal_to";
    constexpr int PARTY_HEALTH = 1;
    if (!run.condition || run.condition->type != PARTY_HEALTH ||
        !run.condition->args.has(LEAST) || !giveState(run)) {
        return false;
    }
    run.status.state(StateKind::Guts).gutsCondition =
        static_cast<float>(run.condition->args.number(LEAST));
    return true;
}

bool cancelStates(EffectRun& run) {
    cure(run.battle, run.isAllys() ? Team::Allies : Team::Enemies, run.user.team, run.outcome,
         sideOf(run));
    return true;
}

bool cancelEnemyStates(EffectRun& run) {
    cure(run.battle, run.isAllys() ? Team::Enemies : Team::Allies, run.user.team, run.outcome,
         sideOf(run));
    return true;
}

bool cancelBadStates(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    const std::vector<StateKind> states = badStates(run.status);
    for (const StateKind kind : states) {
        cancelOne(run, kind, turns);
    }
    return !states.empty();
}

bool cancelListedStates(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    const std::vector<StateKind> states = withAlike(run.arguments.integers("badstates"));
    for (const StateKind kind : states) {
        cancelOne(run, kind, turns);
    }
    return !states.empty();
}

bool extendListedStates(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    bool isLonger = false;
    for (const StateKind kind : withAlike(run.arguments.integers("goodstates"))) {
        isLonger |= lengthenState(run.battle, kind, turns);
    }
    return isLonger;
}

bool extendGoodStates(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    std::vector<StateKind> states;
    if (run.type() == EffectType::ExtendAll) {
        states = goodStates(run.status);
    } else {
        std::vector<int> codes = run.arguments.integers("append_good_states");
        for (const StateKind kind : strengtheningStates()) {
            codes.push_back(static_cast<int>(kind));
        }
        states = withAlike(codes);
    }
    bool isLonger = false;
    for (const StateKind kind : states) {
        isLonger |= lengthenState(run.battle, kind, turns);
    }
    return isLonger;
}

bool curePoison(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    for (const StateKind kind : {StateKind::Poison, StateKind::DamageUpPoison}) {
        shortenState(run.battle, kind, turns, run.outcome);
    }
    return true;
}

bool forbidAdvantages(EffectRun& run) {
    run.status.noAdvantages = true;
    return true;
}

}  // namespace Quest
