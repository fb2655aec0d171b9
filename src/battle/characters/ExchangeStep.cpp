/*
 * Plays one captain's part in an exchange by a count of ticks. The start tells setting out from
 * coming back and puts the count below 0 while a cursor runs ahead; tick then shows the exchange
 * at 0, hides him at 4, makes him visible at his place at 14 and ends some ticks later. The wait
 * is taken in the constructor, so it is held before the step starts.
 */
#include "battle/characters/ExchangeStep.h"

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {

ExchangeStep::ExchangeStep(CharacterScElm& character, engine::Ref<Actor> other)
    : m_character(character),
      m_other(std::move(other)),
      m_wait(character.run().waits->hold(Wait::Exchange)) {}

void ExchangeStep::start() {
    BattleRun& run = m_character.run();
    // On the way back no cursor leads to the other captain.
    m_isReturn = run.battle->field.status.exchangeState < 0;
    if (m_other && !m_isReturn) {
        // If the cursor is 12 ticks ahead, the count starts at -12 and the exchange shows on the
        // 13th call of tick.
        m_ticks -= run.elements->add<ExchangeCursor>(m_character.actor(), *m_other)->ticksAhead();
    }
}

bool ExchangeStep::tick() {
    constexpr int kGone = 4;
    constexpr int kThere = 14;
    // Then his chip follows.
    constexpr int kEnd = 31;
    constexpr int kReturnEnd = 19;
    if (m_ticks == 0 && m_other) {
        showExchange(m_character.run(), m_character.actor(), *m_other);
    }
    ++m_ticks;
    if (m_ticks == kGone) {
        m_character.motions().setOpacity(0);
    } else if (m_ticks == kThere) {
        m_character.motions().setOpacity(255);
        // Who was blown away comes back by himself.
        if (!m_character.actor().isBlownAway()) {
            CharacterPlace& place = m_character.actor().transform;
            place.currentX = place.x;
            place.currentY = place.y;
        }
    }
    // The way back ends at 19 instead of 31. Either way the chip, if there is one, follows in the
    // last tick.
    if (m_ticks < (m_isReturn ? kReturnEnd : kEnd)) {
        return true;
    }
    if (StatusChip* const chip = StatusChip::at(m_character.run(), m_character.actor().slotIndex)) {
        chip->follow();
    }
    return false;
}

}  // namespace Quest
