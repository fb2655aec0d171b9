/*
 * Brings what depends on the party's health up to date: the health turns are counted, captains'
 * used marks are cleared where a band has been left, and the occasion is noted. The health of now
 * is stored as the one before only at the end, so the steps above it still find the earlier
 * numbers.
 */
#include "battle/passives/HealthAnswers.h"

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveConditions.h"

namespace Quest {

void healthChanged(Battle& battle) {
    countHealthTurns(battle, false);
    TeamStatus& party = battle.field.status;
    // 300 of 1200 gives 0.25; a maximum of 0 gives 0 instead of a division by zero.
    const double share = party.totalMaxHp > 0 ? static_cast<double>(party.teamHp) /
                                                    static_cast<double>(party.totalMaxHp)
                                              : 0;
    for (int place = 0; place < Party::PLACES; ++place) {
        // Who is bound doesn't notice it.
        if (!acts(battle, place, CaptainTrigger::InHpBand)) {
            continue;
        }
        const PassiveSkill& skill = battle.evaluators.captains[place];
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type == static_cast<int>(CaptainEffect::InHpBand) &&
                !effect.health.holds(share)) {
                // Within the band the mark stays; only leaving it lets the effect count as unused.
                skill.owner->leaderSkill.hpConditionUsedFlags.erase(effect.place);
            }
        }
    }
    noteOccasion(battle, Occasion::HealthFell);
    party.teamHpBefore = party.teamHp;
    party.totalMaxHpBefore = party.totalMaxHp;
}

}  // namespace Quest
