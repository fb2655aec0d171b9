/*
 * Plays a list of cut-ins as one step of a presentation, each after its own delay and only when
 * the one before has ended or is gone. The follow-up runs in the tick that finds nothing left to
 * show, and the step ends with it.
 */
#include "battle/presentations/PlayCutInStep.h"

#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/Presentation.h"
#include "battle/run/BattleRun.h"

namespace Quest {

bool PlayCutInStep::tick() {
    if (m_cutIn && !m_cutIn->hasEnded()) {
        return true;
    }
    // The delay is counted down in the look itself: with 3, three ticks pass and the fourth adds
    // the cut-in.
    if (m_next < m_looks.size() && m_looks[m_next].ticksBefore > 0) {
        --m_looks[m_next].ticksBefore;
        return true;
    }
    if (m_next < m_looks.size()) {
        m_cutIn = m_run.elements->add<CutIn>(m_looks[m_next++]);
        return true;
    }
    if (m_then) {
        m_then();
    }
    return false;
}

WeakPointer<Presentation> playCutIns(BattleRun& run, std::vector<CutInLook> looks,
                                     std::function<void()> then, int ticksAfter) {
    return run.elements->add<Presentation>(
        std::make_unique<PlayCutInStep>(run, std::move(looks), std::move(then)), ticksAfter);
}

WeakPointer<Presentation> playCutIn(BattleRun& run, const Actor& actor, CutInKind kind,
                                    std::function<void()> then) {
    constexpr int kTicksAfter = 15;
    constexpr int kTicksAfterRush = 2;
    // A rush goes on behind its cut-in, so it gets the cover that isAttackCovered() looks for, and
    // a shorter stay.
    const bool isOfRush = kind == CutInKind::StartRush || kind == CutInKind::Rush;
    auto step = std::make_unique<PlayCutInStep>(run, std::vector{cutInOf(run, actor, kind).look},
                                                std::move(then));
    const int ticksAfter = isOfRush ? kTicksAfterRush : kTicksAfter;
    return isOfRush || kind == CutInKind::LastTap
               ? run.elements->add<AttackCover>(std::move(step), ticksAfter)
               : run.elements->add<Presentation>(std::move(step), ticksAfter);
}

}  // namespace Quest
