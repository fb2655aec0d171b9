/*
 * Ties the specials and the captains' gauges, power and fortress to the moments of a battle. The
 * fortress is looked after first, then a single switch does the rest, so Continued and Revived can
 * pass through both parts. What detail must hold depends on the moment: AttackEnded needs an
 * actor, as does the use of a plain skill, while other may be missing.
 */
#include "battle/special/SpecialMoments.h"

#include "battle/actors/Battle.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Slots.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Fortress.h"
#include "battle/special/Hunger.h"
#include "battle/special/SentEffects.h"
#include "battle/special/SpecialSkills.h"
#include "battle/special/VersusGauge.h"

namespace Quest {

void specialsAt(Battle& battle, Moment moment, const MomentDetail& detail, Outcome& outcome) {
    if (moment == Moment::Continued && battle.field.status.fortressActive) {
        fallFortress(battle, outcome);
    }
    if (moment == Moment::WaveBegins || moment == Moment::Revived) {
        endBrokenFortress(battle, outcome);
    }
    switch (moment) {
    case Moment::BattleBegins:
        battle.field.allies.each([&battle](Actor& ally) { fillUp(battle, ally); });
        break;
    case Moment::TurnBegins:
        // Both are kept per turn. Clearing changeActionUsed is what lets mayChange say yes again.
        battle.field.allies.each([](Actor& ally) {
            ally.uniqueParameter.changeActionUsed = false;
            ally.uniqueParameter.renkoAddedThisTurn = 0;
        });
        if (battle.field.status.wasAngered) {
            fillVersusGauges(battle, VersusEvent::PartyHurt);
        }
        deliverSentEffects(battle, outcome);
        break;
    case Moment::Tapped:
        // Other good timings gain nothing here, only Perfect does.
        if (detail.timing == Timing::Perfect && detail.other) {
            gainPowerByTap(battle, *detail.other);
            fillVersusGauges(battle, VersusEvent::PerfectHit, detail.other);
        }
        break;
    case Moment::AttackEnded:
        if (!detail.actor->status.hasAttacked) {
            break;
        }
        // A disabled slot gives neither power nor gauge. The count of weakness attacks below
        // doesn't depend on it.
        if (detail.actor->abnormalState.slotDisabledTurns <= 0) {
            gainPowerBySlot(battle, usedSlot(*detail.actor));
            fillVersusGauges(battle, VersusEvent::SlotUsed, detail.actor);
        }
        if (detail.other && strikesWeakness(battle, *detail.actor, *detail.other)) {
            countForExceed(battle, *detail.actor, ExceedCount::WeaknessAttacks);
        }
        break;
    case Moment::SkillUsed:
        if (detail.skill == SkillKind::Skill && detail.actor->team == Team::Allies) {
            fillVersusGauges(battle, VersusEvent::SkillUsed, detail.actor);
            countForExceed(battle, *detail.actor, ExceedCount::SkillUses);
        }
        break;
    case Moment::TurnEnds:
    case Moment::WaveEnds:
        // forgetSpecials comes last, so the turn's special values are still there while the jumps
        // land and the fortress moves.
        landJumps(battle, outcome);
        bringFortressForward(battle, outcome);
        forgetSpecials(battle);
        break;
    case Moment::Continued:
    // After a rescue or a continue the values of the broken-off turn mustn't add to the next hits.
    case Moment::Revived: forgetSpecials(battle); break;
    default: break;
    }
}

}  // namespace Quest
