/*
 * Wraps a step in a screen element that holds Wait::Skill for its whole life, but the pause only
 * until the step ends. tick() goes through the delay, the step and the stay after it, in that
 * order.
 */
#include "battle/presentations/Presentation.h"

#include "battle/characters/Step.h"
#include "battle/run/BattleRun.h"

namespace Quest {

Presentation::Presentation(BattleRun& run, std::unique_ptr<Step> step, int ticksAfter,
                           int ticksBefore)
    : BaseScreenElement(run),
      m_step(std::move(step)),
      m_ticksAfter(ticksAfter),
      m_ticksBefore(ticksBefore),
      m_wait(run.waits->hold(Wait::Skill)),
      m_pause(ticksBefore > 0 ? nullptr : run.elements->pause()) {}

Presentation::~Presentation() = default;

void Presentation::tick() {
    if (m_ticksBefore > 0) {
        if (--m_ticksBefore == 0) {
            m_pause = m_run.elements->pause();
        }
    } else if (m_step) {
        if (!m_hasStarted) {
            m_hasStarted = true;
            m_step->start();
        }
        if (!m_step->tick()) {
            m_step.reset();
            m_pause.reset();
        }
    } else if (!m_hasStarted || (--m_ticksAfter <= 0 && !m_run.waits->any({Wait::Fortress}))) {
        end();
    }
}

bool isAttackCovered(const BattleRun& run) {
    const auto* const cover = run.elements->find<AttackCover>();
    return cover && cover->isPlaying();
}

}  // namespace Quest
