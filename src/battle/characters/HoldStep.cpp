/*
 * Keeps an attacker waiting until those before him have struck, or for a short moment when the
 * target is expected to fall. It also ends once the target is gone, the party has no health left
 * or no enemy stands.
 */
#include "battle/characters/HoldStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"

namespace Quest {
namespace {

constexpr int kOverkillTicks = 15;

}  // namespace

HoldStep::HoldStep(CharacterScElm& character, const WeakPointer<Actor>& target, bool isOverkill)
    : m_character(character), m_target(target), m_isOverkill(isOverkill) {}

void HoldStep::start() {
    if (m_isOverkill || !isTurnOf(m_character.battle(), m_character.actor())) {
        m_character.show(Motion::Wait, Motion::Hold);
    }
}

bool HoldStep::tick() {
    m_character.keepUp();
    const Battle& battle = m_character.battle();
    if (!m_target || battle.field.status.teamHp <= 0) {
        return false;
    }
    if (m_isOverkill) {
        return m_target->isStanding() && ++m_ticks < kOverkillTicks;
    }
    return !isTurnOf(battle, m_character.actor()) &&
           battle.field.enemies.count(&Actor::isStanding) > 0;
}

// A negative mark never waits, and neither does anyone while the order is empty. Mark 0 waits
// until this attacker is at the front, and a higher mark until the order has run empty.
bool HoldStep::isTurnOf(const Battle& battle, const Actor& attacker) {
    const auto& order = battle.taps.attackOrder;
    const int mark = attacker.status.waitMark;
    return mark < 0 || order.empty() || (mark == 0 && order.front().get() == &attacker);
}

}  // namespace Quest
