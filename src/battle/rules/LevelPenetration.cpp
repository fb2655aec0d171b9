/*
 * Sums the levels of the allies and the supporters, the leader counted apart from the other
 * members, and turns that sum into a coefficient which is stored in the quest's data.
 */
#include "battle/rules/LevelPenetration.h"

#include "battle/actors/Battle.h"
#include "data/deck/Penetration.h"

namespace Quest {

void setLevelPenetration(Battle& battle) {
    LevelPoints points;
    battle.field.allies.each([&](const Actor& ally) {
        if (ally.parameter.isLeader) {
            points.addCaptain(ally.parameter.level);
        } else {
            points.addMember(ally.parameter.level);
        }
    });
    battle.field.supports.each(
        [&](const Actor& supporter) { points.addSupporter(supporter.parameter.level); });
    battle.quest.questData2.oneTrillionPenetrateCoefficient =
        getLevelRate(points.get(), battle.quest.oneTrillionPenetrates);
}

}  // namespace Quest
