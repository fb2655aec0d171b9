/*
 * Turns a team's states, or the codes in a skill's list, into lists of kinds for effects to work
 * on. The lists by side come from one walk over status.states; those by code come from another,
 * which looks each code up with infoOf and drops repeats. keepableStates builds on the second walk
 * and then asks the status what is in force, while secondOf and standingFor map one kind to
 * another. No state is changed on the way.
 */
#include "battle/skills/StateLists.h"

#include <algorithm>
#include <array>

#include "battle/actors/TeamStatus.h"
#include "battle/data/Contains.h"
#include "battle/rules/StateEnds.h"

namespace Quest {
namespace {

constexpr std::array kStrengthening{
    StateKind::AttackUp,
    StateKind::SlotFactorUp,
    StateKind::AilmentDamageUp,
    StateKind::SecondAilmentDamageUp,
    StateKind::AttributeInfluence,
    StateKind::AdditionalDamage,
    StateKind::ChainLimit,
    StateKind::ChainMultiplier,
    StateKind::ChainAddition,
    StateKind::BaseAttackUp,
    StateKind::IndividualAttackUp,
    StateKind::RushAttackUp,
    StateKind::ChainByTiming,
    StateKind::SlotFactorChange,
    StateKind::DamageCutToAttack,
    StateKind::SecondChainAddition,
    StateKind::AttributeAndTypePlus,
    StateKind::CriticalDamage,
    StateKind::StoredLastTap,
    StateKind::LastTapBaseAttack,
    StateKind::EnemyDamageCutToAttack,
    StateKind::WeakTypeInfluence,
    StateKind::StreakAttackUp,
    StateKind::SuperCooperationBoost,
};

// A state is judged by whom it harms: goodStates asks for the party's states that are bad for the
// enemies, so one that is bad for neither team ends up in neither goodStates nor badStates.
std::vector<StateKind> badFor(const TeamStatus& status, Team side, StateSide on) {
    std::vector<StateKind> states;
    for (const AbnormalState& state : status.states) {
        const StateInfo& info = infoOf(state.abnormalState);
        if (state.isInForce() && info.side == on && !info.isKept && isBadFor(side, state)) {
            states.push_back(info.kind);
        }
    }
    return states;
}

template <class BringsAlike>
std::vector<StateKind> listed(const std::vector<int>& codes, const BringsAlike& bringsAlike) {
    std::vector<StateKind> states;
    // Kinds keep the order in which they first turn up. Two codes that name each other as their
    // same give two entries, not four, and a kind whose same is None adds just itself.
    const auto add = [&states](StateKind kind) {
        if (kind != StateKind::None && !contains(states, kind)) {
            states.push_back(kind);
        }
    };
    for (const int code : codes) {
        const StateInfo& info = infoOf(static_cast<StateKind>(code));
        add(info.kind);
        if (bringsAlike(info)) {
            add(info.same);
        }
    }
    return states;
}

}  // namespace

std::span<const StateKind> strengtheningStates() {
    return kStrengthening;
}

std::vector<StateKind> goodStates(const TeamStatus& status) {
    return badFor(status, Team::Enemies, StateSide::Party);
}

std::vector<StateKind> badStates(const TeamStatus& status) {
    return badFor(status, Team::Allies, StateSide::Party);
}

std::vector<StateKind> enemyAdvantages(const TeamStatus& status) {
    return badFor(status, Team::Allies, StateSide::Enemies);
}

std::vector<StateKind> withAlike(const std::vector<int>& codes) {
    return listed(codes, [](const StateInfo&) { return true; });
}

std::vector<StateKind> withSecond(const std::vector<int>& codes) {
    return listed(codes,
                  [](const StateInfo& info) { return info.kind == StateKind::AilmentDamageUp; });
}

StateKind standingFor(const TeamStatus& status, StateKind kind) {
    // The second kind is handed back without asking whether it is in force, so a caller still has
    // to check the state it gets.
    return kind == StateKind::AilmentDamageUp && !status.isInForce(kind)
               ? StateKind::SecondAilmentDamageUp
               : kind;
}

std::vector<StateKind> keepableStates(const TeamStatus& status, const std::vector<int>& codes) {
    std::vector<StateKind> states = withSecond(codes);
    // ChainLimit is let off the question of whom it harms, but it has to be in force like the
    // rest.
    std::erase_if(states, [&status](StateKind kind) {
        const AbnormalState& state = status.state(kind);
        return !state.isInForce() ||
               (kind != StateKind::ChainLimit && !isBadFor(Team::Enemies, state));
    });
    return states;
}

StateKind secondOf(StateKind kind) {
    switch (kind) {
    case StateKind::AttackUp: return StateKind::SecondAttackUp;
    case StateKind::AttributeInfluence: return StateKind::SecondAttributeInfluence;
    case StateKind::SlotFactorUp: return StateKind::SecondSlotFactorUp;
    default: return StateKind::None;
    }
}

}  // namespace Quest
