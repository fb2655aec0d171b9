/*
 * Turns told attacks into steps of the figures on the partner's side. strikesOf collects the
 * strikes of a crew member's entry; attack checks attacker, figure and first target, marks the
 * attacker as requested and passes the strikes to addToldAttack. The damage is taken from the log
 * and not worked out here. For enemies, the result of enemyAttacks tells Replay::attackNext
 * whether one has started or the next should be tried.
 */
#include "battle/partner/replay/ReplayedAttacks.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/OrderSteps.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/partner/replay/ToldAttackStep.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// What a list doesn't have counts as nothing.
template <class Value>
Value valueAt(const std::vector<Value>& values, size_t index) {
    return index < values.size() ? values[index] : Value();
}

std::vector<ToldStrike> strikesOf(BattleField& partner, const LogEntry& entry) {
    const auto targetOf = [&](size_t index) {
        return index < entry.targets.size() ? partner.enemies.at(entry.targets[index]) : nullptr;
    };
    // A single attack is read from the entry's plain fields, a rush from its lists.
    if (!entry.isRush) {
        return {{targetOf(0), entry.amount, static_cast<Timing>(entry.timing), entry.isGuts,
                 entry.isLastTap, entry.breaksForm, entry.isSpecialPerfect}};
    }
    std::vector<ToldStrike> strikes;
    // The amounts decide how many strikes there are, and the other lists may be shorter: with
    // three amounts and two timings, the third strike gets timing 0. A missing target becomes
    // null.
    for (size_t i = 0; i < entry.amounts.size(); ++i) {
        strikes.push_back(
            {targetOf(i), entry.amounts[i], static_cast<Timing>(valueAt(entry.timings, i)),
             valueAt(entry.guts, i) != 0, valueAt(entry.lastTaps, i) != 0,
             valueAt(entry.breakingForm, i) != 0, valueAt(entry.specialPerfects, i) != 0, true});
    }
    return strikes;
}

bool attack(const BattleRun& run, Actor* attacker, const std::vector<ToldStrike>& strikes) {
    CharacterScElm* const character = attacker ? run.elements->character(*attacker) : nullptr;
    // All is checked before anything is changed, so an attacker who can't strike keeps his target
    // and action state.
    if (!character || !attacker->isStanding() || strikes.empty() || !strikes.front().target) {
        return false;
    }
    attacker->target = strikes.front().target;
    // Replay::attackNext looks for this state to hold back the next enemy.
    attacker->status.actionState = ActionState::Requested;
    addToldAttack(*character, strikes);
    return true;
}

}  // namespace

void attackAsTold(BattleRun& run, const LogEntry& entry) {
    if (run.partner) {
        // He has struck, so the seconds that he had left are hidden.
        run.partner->clocks().hidePartners();
    }
    BattleField& partner = run.battle->partner;
    Actor* const attacker = partner.allies.at(entry.actor);
    if (attacker) {
        CharacterAbnormalState& own = attacker->abnormalState;
        own.paralyzed = entry.isParalyzed;
        // The flag follows the entry, and a paralysed attacker has at least one turn left: 0
        // becomes 1, while 3 stays 3. Without paralysis the count is left alone.
        own.paralyzeTurns = entry.isParalyzed ? std::max(1, own.paralyzeTurns) : own.paralyzeTurns;
    }
    // For a rush the last value of the list counts, that is, the one that goes with its final
    // strike. An empty list falls back to the single field.
    const auto lastOr = [&entry](const std::vector<int64_t>& values, int64_t single) {
        return entry.isRush && !values.empty() ? values.back() : single;
    };
    // Set before the attack is tried, so the count follows the log even if the attacker can't
    // strike.
    countLimitedDamage(partner, lastOr(entry.limitedDamageCounts, entry.limitedDamageCount),
                       lastOr(entry.overLimitDamages, entry.overLimitDamage));
    attack(run, attacker, strikesOf(partner, entry));
}

bool enemyAttacks(BattleRun& run, const LogEntry& entry, size_t index) {
    BattleField& partner = run.battle->partner;
    // The index must lie within both attackers and targets, which attackNext makes sure of.
    // Amounts and guts may be shorter and then give 0 and false.
    return attack(run, partner.enemies.at(entry.attackers[index]),
                  {{.target = partner.allies.at(entry.targets[index]),
                    .damage = valueAt(entry.amounts, index),
                    .isGuts = valueAt(entry.guts, index) != 0}});
}

void bringBack(BattleRun& run, const LogEntry& entry) {
    for (const int place : entry.attackers) {
        Actor* const ally = run.battle->partner.allies.at(place);
        CharacterScElm* const character = ally ? run.elements->character(*ally) : nullptr;
        // An ally who is not blown away gets no order, so naming him in the entry does no harm to
        // what he is doing.
        if (character && ally->isBlownAway()) {
            ally->abnormalState.blownTurns = 0;
            character->order(orders::ComeBack{});
        }
    }
}

}  // namespace Quest
