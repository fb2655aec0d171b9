/*
 * Follows one finger on an area and opens help once it has rested there long enough. message()
 * decides which finger counts and when it is gone, tick() counts the time and asks for permission,
 * and every way out goes through letGo().
 */
#include "battle/elements/HeldPress.h"

#include <utility>

namespace Quest {

HeldPress::HeldPress(engine::Node* area, Help help, int ticks)
    : m_area(area), m_help(std::move(help)), m_ticks(ticks) {}

// This may call close(), so what that callback uses must still exist here.
HeldPress::~HeldPress() {
    letGo();
}

bool HeldPress::isInside(const engine::Point& position) const {
    const engine::Rect box{{}, m_area->getContentSize()};
    return box.contains(m_area->convertToNodeSpace(position));
}

bool HeldPress::message(const Message& message) {
    if (message.kind == Message::Kind::BackKey) {
        return false;
    }
    const bool hasLanded =
        message.kind == Message::Kind::Began ||
        (m_help.takesSliding && message.kind == Message::Kind::Moved && !isPressed());
    if (hasLanded) {
        if (isPressed() || !isInside(message.position)) {
            return false;
        }
        m_finger = message.finger;
        m_held = 0;
        return true;
    }
    if (message.finger != m_finger) {
        return false;
    }
    // Leaving the area ends the press, except with staysOpen once the help is open; before that,
    // sliding off still cancels it.
    const bool stays = isInside(message.position) || (m_help.staysOpen && m_isOpen);
    if (message.kind != Message::Kind::Moved || !stays) {
        letGo();
    }
    return true;
}

void HeldPress::tick() {
    if (!isPressed()) {
        return;
    }
    if (!m_help.mayOpen()) {
        // Equality opens it just once per press, at the seventh tick by default, though the count
        // goes on.
        letGo();
    } else if (++m_held == m_ticks) {
        m_isOpen = true;
        m_help.open();
    }
}

void HeldPress::letGo() {
    m_finger = NO_FINGER;
    // The flag is cleared before close() runs, so a repeated letGo() doesn't close twice.
    if (std::exchange(m_isOpen, false)) {
        m_help.close();
    }
}

}  // namespace Quest
