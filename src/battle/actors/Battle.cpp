/*
 * Answers questions about a running battle from the flags on its actors: who leads, whether the
 * party is combined and whether a team has come to rest. The leader lookups skip the dead, so they
 * return null once the leader has fallen.
 */
#include "battle/actors/Battle.h"

namespace Quest {
namespace {

// Dying is not in the list, so an actor in that state still holds its team up.
bool isStopped(const Actor& actor) {
    const ActionState state = actor.status.actionState;
    return actor.isBlownAway() || state == ActionState::Idle || state == ActionState::Stopped ||
           state == ActionState::DyingActs || state == ActionState::Dead;
}

}  // namespace

const Actor* BattleField::captain() const {
    return allies.find([](const Actor& ally) { return ally.parameter.isLeader && !ally.isDead(); });
}

const Actor* BattleField::friendCaptain() const {
    return allies.find([](const Actor& ally) {
        return (ally.parameter.isFriendLeader || ally.parameter.isGuestLeader) && !ally.isDead();
    });
}

const Actor* BattleField::partnerCaptain() const {
    return allies.find(
        [](const Actor& ally) { return ally.parameter.isCoopFirstLeader && !ally.isDead(); });
}

const Actor* BattleField::fortressActor() const {
    return allies.find([this](const Actor& ally) {
        return status.fortressActive && ally.slotIndex == status.fortressSlot;
    });
}

bool BattleField::isCombined() const {
    return allies.find([](const Actor& ally) { return ally.uniqueAbnormalState.combineTurns > 0; });
}

bool Battle::allStopped(Team team) const {
    // With three taps queued and the index at 2, one ally has yet to begin.
    const bool isTapPending =
        taps.alliesAttackRunning > 0 || taps.alliesAttackIndex < taps.alliesAttacks.size();
    return !(team == Team::Allies && isTapPending) && field.party(team).all(isStopped);
}

}  // namespace Quest
