#include "battle/characters/ChangeStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

void ChangeStep::start() {
    BattleRun& run = m_character.run();
    m_wait = run.waits->hold(Wait::Change);
    if (m_isSwap) {
        m_change = showSwapBegin(run, m_character.actor());
    } else {
        constexpr int kBrightest = 10;
        showNewForm(run, m_character.actor());
        m_change = kBrightest;
    }
}

bool ChangeStep::tick() {
    if (m_ticks == m_change) {
        constexpr int kTicks = 10;
        if (m_isSwap) {
            m_end = m_ticks + showSwap(m_character.run(), m_character);
        } else {
            m_character.changeLook();
            m_end = m_ticks + kTicks;
        }
    }
    return ++m_ticks <= m_change || m_ticks < m_end;
}

}  // namespace Quest
