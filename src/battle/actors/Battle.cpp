#include "battle/actors/Battle.h"

namespace Quest {
namespace {

bool isStopped(const Actor& actor) {
    const ActionState state = actor.status.actionState;
    return actor.isBlownAway() || state == ActionState::Idle || state == ActionState::Stopped ||
           state == ActionState::DyingActs || state == ActionState::Dead;
}

}  // namespace

bool Battle::allStopped(Team team) const {
    const bool isTapPending =
        taps.alliesAttackRunning > 0 || taps.alliesAttackIndex < taps.alliesAttacks.size();
    return !(team == Team::Allies && isTapPending) && field.party(team).all(isStopped);
}

}  // namespace Quest
