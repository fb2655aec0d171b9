#include "battle/special/SpecialMoments.h"

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/Fortress.h"
#include "battle/special/SpecialSkills.h"

namespace Quest {

void specialsAt(Battle& battle, Moment moment, const MomentDetail& detail,
                Outcome& outcome) {
    if (moment == Moment::Continued && battle.field.status.fortressActive) {
        fallFortress(battle, outcome);
    }
    if (moment == Moment::WaveBegins || moment == Moment::EnemyTurnEnds ||
        moment == Moment::Revived) {
        endBrokenFortress(battle, outcome);
    }
    switch (moment) {
    case Moment::TurnBegins:
        battle.field.allies.each([](Actor& ally) { ally.uniqueParameter.changeActionUsed = false; });
        break;
    case Moment::Tapped:
        if (detail.timing == Timing::Perfect && detail.other) {
            gainPower(*detail.other);
        }
        break;
    case Moment::AttackEnded:
        if (detail.actor && detail.actor->status.previousChanceSlot == Slot::Meat) {
            gainPower(*detail.actor);
        }
        break;
    case Moment::EnemyFallen:
        battle.memory.hasFelledWanted |=
            detail.actor && detail.actor->abnormalState.bountyHeadTurns > 0;
        break;
    case Moment::TurnEnds:
        // Forms last as long as the party fights.
        if (battle.marks.hasAttackedForTurnCountdown) {
            battle.marks.hasAttackedForTurnCountdown = false;
            countDownForms(battle, outcome);
        }
        countDownCaptainActions(battle, outcome);
        forgetSpecials(battle);
        break;
    case Moment::WaveEnds:
    case Moment::Continued:
    case Moment::Revived: forgetSpecials(battle); break;
    default: break;
    }
}

}  // namespace Quest
