/*
 * Brings up to date what the allies can use, in an order that matters. Skills are rebooted first,
 * and captains then change form, which sets the flag that some exceed conditions read. Only after
 * that are exceed skills judged, followed by the special skills and the partners for cooperations.
 */
#include "battle/special/Readiness.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/special/Cooperations.h"
#include "battle/special/Crew.h"
#include "battle/special/ExceedForms.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/SpecialSkills.h"

namespace Quest {
namespace {

void refreshExceedSkills(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        if (!ally.isBlownAway() && isExceedReady(battle, ally)) {
            ally.exceedSkill().exceedSkillStatus = ExceedStatus::PreReady;
        }
    });
    // Cleared only after the loop, as several allies may depend on the same event.
    battle.memory.hasFelledWanted = false;
    battle.memory.enemyAbnormalTypesForExceedCondition.clear();
}

}  // namespace

void refreshReadiness(Battle& battle, Outcome& outcome) {
    rebootSkills(battle, outcome);
    changeFormsByExceed(battle, outcome);
    refreshExceedSkills(battle);
    // This state keeps all special skills as they are.
    if (battle.field.status.isInForce(StateKind::NoPotentialSkills)) {
        return;
    }
    battle.field.allies.each([&battle](Actor& ally) {
        // Whoever is held or off the field keeps the flags of the last time.
        if (!isUnhindered(ally)) {
            return;
        }
        CharacterStatus& status = ally.status;
        status.canDemonstrateLastTapSkill = isSpecialReady(battle, ally, Special::LastTap);
        status.canDemonstrateSuperCooperation =
            isSpecialReady(battle, ally, Special::SuperCooperation);
        const bool couldRush = std::exchange(status.canDemonstrateRushAttack,
                                             isSpecialReady(battle, ally, Special::Rush));
        // Set when the rush goes from unusable to usable. It isn't taken back here, even if the
        // rush is lost again.
        status.rushAttackBecameAvailable |= !couldRush && status.canDemonstrateRushAttack;
    });
    findPartners(battle);
}

void replanCooperation(Battle& battle) {
    battle.field.allies.each([](Actor& ally) { ally.status.cooperationSub = false; });
    findPartners(battle);
}

}  // namespace Quest
