#include "battle/characters/AppearStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/run/BattleRun.h"

namespace Quest {

AppearStep::AppearStep(CharacterScElm& character)
    : m_character(character), m_wait(character.run().waits->hold(Wait::Entrance)) {}

void AppearStep::start() {
    constexpr int kStagger = 5;
    m_length = kStagger * (m_character.actor().originalSlotIndex + 1);
    m_character.show(Motion::Wait, Motion::Entrance);
}

bool AppearStep::tick() {
    ++m_ticks;
    m_character.motions().setOpacity(m_ticks * 255 / m_length);
    return m_ticks < m_length;
}

}  // namespace Quest
