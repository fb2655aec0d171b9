/*
 * Holds a character in the ready motion until its cooperation starts.
 */
#include "battle/characters/ReadyStep.h"

#include "battle/actors/Actor.h"
#include "battle/characters/CharacterScElm.h"

namespace Quest {

void ReadyStep::start() {
    m_character.show(Motion::Ready, Motion::Hold, false);
}

bool ReadyStep::tick() {
    const CharacterStatus& status = m_character.actor().status;
    // With a start frame of 4 it stays four more ticks and ends on the fifth; none count while
    // cooperationSub is set.
    return status.cooperationSub || ++m_ticks <= status.cooperationStartFrame;
}

}  // namespace Quest
