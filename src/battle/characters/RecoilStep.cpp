/*
 * Shows a struck character wincing, or aloft if he is in a jump, for a few ticks.
 */
#include "battle/characters/RecoilStep.h"

#include "battle/characters/CharacterScElm.h"

namespace Quest {

// Without ticks of its own, a blow lasts 3 ticks from an attacker and 6 without one.
RecoilStep::RecoilStep(CharacterScElm& character, const orders::KnockBack& blow)
    : m_character(character),
      m_ticks(blow.ticks > 0  ? blow.ticks
              : blow.attacker ? 3
                              : 6) {}

void RecoilStep::start() {
    const bool isAloft = m_character.actor().uniqueAbnormalState.jumpTurns > 0;
    m_character.show(isAloft ? Motion::Aloft : Motion::Damage, Motion::Damage, false);
    m_character.cryOut();
}

}  // namespace Quest
