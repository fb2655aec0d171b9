/*
 * Shows a lasting effect on the health gauge for as long as one side's status has the state
 * DamageOverTimeCut in force.
 */
#pragma once

#include "battle/actors/Battle.h"
#include "battle/effects/LastingEffect.h"
#include "battle/run/BattleRun.h"
#include "ui/layout/quest_ui.h"

namespace Quest {

// Around a party's health while it is guarded against lasting damage.
class HealthGuard : public LastingEffect {
public:
    explicit HealthGuard(BattleRun& run, BattleField Battle::*side = &Battle::field)
        : LastingEffect(
              run,
              {.place = rzlayout::quest_ui::QUEST_GAUGE_HP_BG.getCenterPoint(),
               .loop = "gage_272_wait.ssd",
               .beginning = "gage_272.ssd",
               .ending = "gage_272_end.ssd"},
              ScreenDepth::PartyHealth, [&run, side] {
                  // The member pointer is applied to run.battle at each question, so the answer
                  // comes from the side's present status.
                  return ((*run.battle).*side).status.isInForce(StateKind::DamageOverTimeCut);
              }) {}
};

}  // namespace Quest
