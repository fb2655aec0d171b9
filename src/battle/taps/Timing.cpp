#include "battle/taps/Timing.h"

#include "battle/actors/Battle.h"

namespace Quest {

Timing judge(const Actor& attacker) {
    if (attacker.motion == Motion::Back) {
        return Timing::Impossible;
    }
    const auto& states = attacker.abnormalState;
    if (states.paralyzeTurns > 0 && states.paralyzed) {
        return Timing::Late;
    }
    if (attacker.motion != Motion::Attack) {
        return Timing::Early;
    }
    const HitFrames& hits = attacker.attackHitFrames;
    const int frame = attacker.motionFrame;
    if (frame > hits.fromEnd(1)) {
        return Timing::Late;
    }
    if (frame > hits.fromEnd(2)) {
        return Timing::Perfect;
    }
    if (frame > hits.fromEnd(3)) {
        return Timing::Great;
    }
    return frame > hits.start ? Timing::Good : Timing::Early;
}

bool canTap(const Battle& battle, const Actor& ally) {
    return ally.isStanding() && !ally.isBlownAway() && !ally.isBound() &&
           !ally.abnormalState.fainted;
}

bool isLastTap(const Battle& battle) {
    return battle.field.allies.all([&battle](const Actor& ally) {
        return ally.status.tapOrder >= 0 || !canTap(battle, ally);
    });
}

}  // namespace Quest
