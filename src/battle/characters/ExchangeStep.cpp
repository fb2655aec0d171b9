#include "battle/characters/ExchangeStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

ExchangeStep::ExchangeStep(CharacterScElm& character, engine::Ref<Actor> other)
    : m_character(character),
      m_other(std::move(other)),
      m_wait(character.run().waits->hold(Wait::Exchange)) {}

void ExchangeStep::start() {
    if (m_other) {
        showExchange(m_character.run(), m_character.actor(), *m_other);
    }
}

bool ExchangeStep::tick() {
    constexpr int kGone = 4;
    constexpr int kThere = 14;
    // His chip has followed by then.
    constexpr int kEnd = 32;
    ++m_ticks;
    // Who was blown away comes back by himself.
    const bool isThere = !m_character.actor().isBlownAway();
    if (m_ticks == kGone) {
        m_character.motions().setOpacity(0);
    } else if (m_ticks == kThere && isThere) {
        CharacterPlace& place = m_character.actor().transform;
        place.currentX = place.x;
        place.currentY = place.y;
        m_character.motions().setOpacity(255);
    }
    return m_ticks < kEnd;
}

}  // namespace Quest
