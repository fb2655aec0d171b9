/*
 * Sends tapped allies off one by one in the order of alliesAttacks and makes them currentAttacker,
 * by whom the next tap is judged. Released entries stay in that list; an index moves past them.
 */
#include "battle/taps/AttackQueue.h"

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

constexpr int kTicksBetween = 3;

// Whether the ally lets somebody else begin.
bool isOutOfTheWay(const Actor& ally) {
    switch (ally.status.actionState) {
    case ActionState::Idle:
    case ActionState::Returning:
    case ActionState::Stopped:
    case ActionState::Attacking:
    case ActionState::Dead: return true;
    default: return ally.isBlownAway() || ally.status.waitMark != 0;
    }
}

}  // namespace

bool releaseNextAttack(Battle& battle) {
    TapTurn& taps = battle.taps;
    const bool isWaiting = taps.alliesAttackIndex < taps.alliesAttacks.size();
    // After a release two calls return here, counting 3 to 2 and 1; the third may release again.
    if (taps.alliesAttackRunning > 0 && --taps.alliesAttackRunning > 0) {
        return isWaiting;
    }
    if (isWaiting && battle.field.allies.all(isOutOfTheWay)) {
        taps.currentAttacker = taps.alliesAttacks[taps.alliesAttackIndex++].attacker;
        taps.alliesAttackRunning = kTicksBetween;
        if (taps.currentAttacker) {
            int& mark = taps.currentAttacker->status.waitMark;
            // A positive mark becomes 0, so whoever had to wait now blocks others while he is
            // busy; -1 never blocks.
            mark = mark > 0 ? 0 : -1;
        }
    }
    return isWaiting;
}

void leaveQueue(Battle& battle, const Actor& attacker) {
    std::erase_if(battle.taps.attackOrder,
                  [&attacker](const auto& waiting) { return waiting.get() == &attacker; });
}

void cutAttacksShort(Battle& battle) {
    // This reaches allies not yet released, too, so tapAlly clears the newcomer's request
    // afterwards.
    for (const QueuedAttack& queued : battle.taps.alliesAttacks) {
        if (queued.attacker && queued.attacker->isStanding()) {
            queued.attacker->status.attackRequested = true;
        }
    }
}

}  // namespace Quest
