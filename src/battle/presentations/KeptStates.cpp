/*
 * Bursts an effect on the captain's chip, if he has one, at the moment his cut-in starts, and
 * brings the wave only when that cut-in is over.
 */
#include "battle/presentations/KeptStates.h"

#include "battle/bars/StatusChip.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {

void showKeptStates(BattleRun& run, const Actor& captain) {
    if (const StatusChip* const chip = StatusChip::at(run, captain.slotIndex)) {
        // Where the chip has the sign that the captain can do this.
        constexpr engine::Point kSign{-50, 10};
        run.elements->add<Effect>("quest_effect_stateicon_obliterate_cancel_affect.ssd",
                                  chip->touchPoint() + kSign, ScreenDepth::ChipEffect);
    }
    // The wave is made in the callback, so it can't begin under the cut-in. The callback keeps a
    // reference to the run, which has to outlive it.
    playCutIn(run, captain, CutInKind::KeptStates, [&run] {
        run.elements
            ->add<Effect>("lite_super_frozen_wave.ssd", UtilityForKorvel::getGameWindowCenter(),
                          ScreenDepth::CutIn)
            ->hold(Wait::Skill);
    });
}

}  // namespace Quest
