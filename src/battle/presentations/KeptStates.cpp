#include "battle/presentations/KeptStates.h"

#include "battle/effects/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/presentations/PlayCutInStep.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {

void showKeptStates(BattleRun& run, const Actor& captain) {
    playCutIn(run, captain, CutInKind::KeptStates, [&run] {
        run.elements
            ->add<Effect>("lite_super_frozen_wave.ssd", UtilityForKorvel::getGameWindowCenter(),
                          ScreenDepth::CutIn)
            ->hold(Wait::Skill);
    });
}

}  // namespace Quest
