/*
 * Measures both turns against one monotonic clock in whole seconds, keeping just the second at
 * which the running turn began. Starting one player's clock stops the other's and arms the alert
 * again, so at most one runs.
 */
#include "battle/partner/TurnClocks.h"

#include <algorithm>

#include "framework/core/Clock.h"

namespace Quest {
namespace {

constexpr int kUntilAlert = TurnClocks::TURN + 10;
constexpr int kUntilLost = TurnClocks::TURN + 60;

}  // namespace

// Never 0: that stands for a clock that doesn't run.
int64_t TurnClocks::now() {
    // The added 180 seconds also keep the start of a used-up turn positive: at least 180 - 91 =
    // 89.
    return Clock::monotonicMilliseconds() / 1000 + 2 * TURN;
}

void TurnClocks::startOwn(bool isUsedUp) {
    // One second beyond TURN makes isLate() true at once.
    m_own = now() - (isUsedUp ? TURN + 1 : 0);
    m_partners = 0;
    m_isAlerted = false;
}

void TurnClocks::startPartners() {
    m_own = 0;
    m_partners = now();
    m_isAlerted = false;
    m_showsPartners = true;
}

void TurnClocks::restartPartners() {
    if (m_partners > 0 && !m_showsPartners) {
        m_partners = now();
        m_isAlerted = false;
    }
}

void TurnClocks::addPause(int seconds) {
    // A later start gives the pause back; a stopped clock must stay 0.
    m_own += m_own > 0 ? seconds : 0;
    m_partners += m_partners > 0 ? seconds : 0;
}

int TurnClocks::ownLeft() const {
    return m_own == 0 ? 0 : static_cast<int>(std::max<int64_t>(0, m_own + TURN - now()));
}

int TurnClocks::partnersLeft() const {
    return m_partners == 0 ? 0 : static_cast<int>(std::max<int64_t>(0, m_partners + TURN - now()));
}

bool TurnClocks::isLate() const {
    return m_own > 0 && now() > m_own + TURN && !m_isAlerted;
}

bool TurnClocks::isAlertDue() const {
    return m_partners > 0 && now() > m_partners + kUntilAlert && !m_isAlerted;
}

bool TurnClocks::isPartnerLost() const {
    return m_partners > 0 && now() > m_partners + kUntilLost && m_isAlerted;
}

}  // namespace Quest
