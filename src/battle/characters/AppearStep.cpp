#include "battle/characters/AppearStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

void AppearStep::start() {
    constexpr int kStagger = 5;
    m_wait = m_character.run().waits->hold(Wait::Entrance);
    m_length = kStagger * (m_character.actor().originalSlotIndex + 1);
    m_character.show(Motion::Wait, Motion::Entrance);
}

bool AppearStep::tick() {
    ++m_ticks;
    m_character.motions().setOpacity(m_ticks * 255 / m_length);
    return m_ticks < m_length;
}

}  // namespace Quest
