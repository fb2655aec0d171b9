#include "battle/presentations/CaptainActionPlay.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/run/BattleRun.h"
#include "battle/special/CaptainActions.h"

namespace Quest {

bool playCaptainAction(BattleRun& run, Actor& captain) {
    if (captainActionOf(*run.battle, captain) == CaptainEffect::None) {
        return false;
    }
    tellPartner(run, {.kind = LogKind::CaptainAction, .actor = captain.originalSlotIndex});
    playCutIn(run, captain, CutInKind::CaptainAction, [&run, actor = engine::Ref<Actor>(&captain)] {
        Outcome outcome;
        takeCaptainActions(*run.battle, *actor, outcome);
        run.logic->show(outcome);
    });
    return true;
}

}  // namespace Quest
