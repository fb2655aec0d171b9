#include "battle/characters/ChangeStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/run/BattleRun.h"

namespace Quest {

ChangeStep::ChangeStep(CharacterScElm& character, bool wasReplaced)
    : m_character(character),
      m_wasReplaced(wasReplaced),
      m_wait(character.run().waits->hold(Wait::Change)) {}

void ChangeStep::start() {
    if (!m_wasReplaced) {
        showNewForm(m_character.run(), m_character.actor());
    } else if (!m_character.battle().field.fortressActor()) {
        showReplacedBack(m_character.run(), m_character);
    }
}

bool ChangeStep::tick() {
    constexpr int kBrightest = 10;
    constexpr int kEnd = 20;
    if (++m_ticks == kBrightest) {
        m_character.changeLook();
    }
    return m_ticks < kEnd;
}

}  // namespace Quest
