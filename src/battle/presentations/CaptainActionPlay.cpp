/*
 * Looks up which action the captain has now and carries it out, either at once or through a cut-in
 * that is handed the action as a callback.
 */
#include "battle/presentations/CaptainActionPlay.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/run/BattleRun.h"
#include "battle/special/CaptainActions.h"

namespace Quest {

bool playCaptainAction(BattleRun& run, Actor& captain) {
    const CaptainEffect action = captainActionOf(*run.battle, captain);
    if (action == CaptainEffect::None) {
        return false;
    }
    // The Outcome is made inside and the captain is held by a Ref, so the callback needs no local
    // of this function when the cut-in runs it.
    const auto take = [&run, actor = engine::Ref<Actor>(&captain)] {
        Outcome outcome;
        takeCaptainActions(*run.battle, *actor, outcome);
        run.logic->show(outcome);
    };
    if (action == CaptainEffect::Gear || action == CaptainEffect::Renko) {
        // His new form says it all.
        take();
        return true;
    }
    tellPartner(run, {.kind = LogKind::CaptainAction,
                      .actor = captain.originalSlotIndex,
                      .act = static_cast<int>(action)});
    playCutIn(run, captain, CutInKind::CaptainAction, take);
    return true;
}

}  // namespace Quest
