/*
 * Lays black over the battle and changes its opacity for half a second, holding Wait::Fade
 * meanwhile. Either way frees the wait on the last tick, but only In ends itself; Out stays black
 * and its later ticks do nothing.
 */
#include "battle/effects/Fade.h"

#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

constexpr int kFadeTicks = BattleRun::TICKS_PER_SECOND / 2;

}  // namespace

Fade::Fade(BattleRun& run, Way way)
    : BaseScreenElement(run),
      m_way(way),
      m_black(engine::ColorLayer::create({0, 0, 0, 255})),
      m_wait(run.waits->hold(Wait::Fade)) {
    m_black->setOpacity(way == Way::In ? 255 : 0);
    place(m_black, ScreenDepth::Fade);
}

void Fade::tick() {
    if (m_ticks == kFadeTicks) {
        return;
    }
    // Multiplied before it is divided, so that whole numbers still rise step by step and reach
    // exactly 255 on the last tick.
    const int covered = ++m_ticks * 255 / kFadeTicks;
    m_black->setOpacity(m_way == Way::In ? 255 - covered : covered);
    if (m_ticks == kFadeTicks) {
        m_wait.reset();
        if (m_way == Way::In) {
            end();
        }
    }
}

}  // namespace Quest
