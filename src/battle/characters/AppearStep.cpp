/*
 * Raises a character's opacity evenly until the length chosen in start() is reached; tick()
 * divides by that length, so start() must come first.
 */
#include "battle/characters/AppearStep.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/run/BattleRun.h"

namespace Quest {

AppearStep::AppearStep(CharacterScElm& character)
    : m_character(character), m_wait(character.run().waits->hold(Wait::Entrance)) {}

void AppearStep::start() {
    // In no order, but the same in each battle of a seed.
    constexpr std::array kLengths{15, 5, 25, 10, 30, 20};
    // Place 2 in wave 3 gives 5, hence the last entry, 20 ticks.
    const int place = m_character.actor().originalSlotIndex + m_character.battle().progress.wave;
    m_length = kLengths[static_cast<size_t>(place) % kLengths.size()];
    m_character.show(Motion::Wait, Motion::Entrance);
}

bool AppearStep::tick() {
    ++m_ticks;
    m_character.motions().setOpacity(m_ticks * 255 / m_length);
    return m_ticks < m_length;
}

}  // namespace Quest
