#include "battle/special/SpecialMoments.h"

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/special/SpecialSkills.h"

namespace Quest {

void specialsAt(Battle& battle, Moment moment, const MomentDetail&, Outcome& outcome) {
    switch (moment) {
    case Moment::TurnEnds:
        // Forms last as long as the party fights.
        if (battle.marks.hasAttackedForTurnCountdown) {
            battle.marks.hasAttackedForTurnCountdown = false;
            countDownForms(battle, outcome);
        }
        forgetSpecials(battle);
        break;
    case Moment::WaveEnds:
    case Moment::Continued:
    case Moment::Revived: forgetSpecials(battle); break;
    default: break;
    }
}

}  // namespace Quest
