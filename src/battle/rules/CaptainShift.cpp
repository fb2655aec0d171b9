/*
 * Lets a character who has changed form exchange the captain by way of a skill effect made up on
 * the spot. offerShift() only puts the question into the outcome; shiftCaptain() acts on the
 * answer, either applying the effect or ending the exchange that this character has in force. Both
 * ways count against the same limit of uses.
 */
#include "battle/rules/CaptainShift.h"

#include <functional>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"

namespace Quest {
namespace {

// Only the first place counts.
SkillEffect exchangeOf(const LeaderShift& shift) {
    // Reads two positions, so the caller must have made sure of them. Column 2 and row 1 become
    // the text [2,1].
    SkillEffect effect;
    effect.type = static_cast<int>(EffectType::ExchangeCaptain);
    effect.args = Arguments({{"turn", std::to_string(shift.abnormalStateTurn)},
                             {"positions", "[" + std::to_string(shift.positions[0]) + "," +
                                               std::to_string(shift.positions[1]) + "]"},
                             {"fixed_replacement", "1"},
                             {"shift", "1"}});
    return effect;
}

// The form in which a character begins must stand at the place, the other one must be captain.
bool isInPlace(const Battle& battle, const Actor& changed) {
    const auto& members = battle.quest.allyDeck.members;
    const auto own = static_cast<size_t>(changed.originalSlotIndex);
    const std::vector<int>& places = changed.leaderShift.positions;
    // A slot outside the deck counts as the other form, so such a character must be captain.
    const bool isDefault = own < members.size() && members[own].characterGroupIsDefault;
    return isDefault ? changed.transform.column == places[0] && changed.transform.row == places[1]
                     : changed.parameter.isLeader;
}

}  // namespace

bool isShifted(const Battle& battle, const Actor& changed) {
    const AbnormalState& state = battle.field.status.state(StateKind::CaptainExchange);
    // The state alone doesn't tell whose shift it is; the character's own mark does.
    return state.isInForce() && state.isShift && changed.leaderShift.leaderShifted;
}

bool canShift(const Battle& battle, const Actor& changed) {
    return isShifted(battle, changed) ||
           findsTarget(battle, changed, exchangeOf(changed.leaderShift));
}

void offerShift(const Battle& battle, Actor& changed, Outcome& outcome) {
    const LeaderShift& shift = changed.leaderShift;
    // The length is checked first, because isInPlace() and exchangeOf() read both positions.
    if (shift.positions.size() < 2 || shift.uses >= shift.useLimit ||
        battle.field.enemies.all(std::not_fn(&Actor::isAlive)) || !isInPlace(battle, changed)) {
        return;
    }
    if (canShift(battle, changed)) {
        outcome.entries.push_back(Choice{ChoiceKind::Shift, &changed, {exchangeOf(shift)}});
    }
}

void shiftCaptain(Battle& battle, Actor& changed, Outcome& outcome) {
    if (isShifted(battle, changed)) {
        // Going back costs a use too: a limit of 2 is spent by one exchange and its return.
        ++changed.leaderShift.uses;
        endState(battle, StateKind::CaptainExchange, outcome);
    } else if (SkillEngine(battle).apply(changed, exchangeOf(changed.leaderShift), outcome)) {
        // An effect that didn't apply costs no use and leaves no mark.
        ++changed.leaderShift.uses;
        changed.leaderShift.leaderShifted = true;
    }
}

}  // namespace Quest
