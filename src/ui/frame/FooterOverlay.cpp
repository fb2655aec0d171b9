#include "ui/frame/FooterOverlay.h"

#include <array>

#include "framework/core/Log.h"
#include "ui/frame/FooterMenu.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"

namespace {

// The footer stays in reach.
constexpr int kTouchPriority = TouchPriority::FOOTER + 50;

struct Entry {
    const char* name;
    FooterOverlay::Maker make;
};
std::array<Entry, FOOTER_OVERLAY_COUNT> g_entries{{
    {"menu of the characters", {}},
    {"menu of the adventures", {}},
    {"menu of the arena", {}},
    {"way back to the board game", {}},
    {"menu of the friends", {}},
}};

}  // namespace

void FooterOverlay::setMaker(FOOTER_OVERLAY kind, Maker maker) {
    g_entries[kind].make = std::move(maker);
}

FooterOverlay* FooterOverlay::create(FOOTER_OVERLAY kind, FooterMenu& footer) {
    const Entry& entry = g_entries[kind];
    if (!entry.make) {
        notBuilt(entry.name);
        return nullptr;
    }
    return entry.make(footer);
}

bool FooterOverlay::init(FOOTER_OVERLAY kind, FooterMenu& footer) {
    m_kind = kind;
    m_footer = &footer;
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(kTouchPriority);
    setKeyEnabled(true);
    return true;
}

void FooterOverlay::setVisible(bool isVisible) {
    RZTouchStopLayer::setVisible(isVisible);
    setTouchEnabled(isVisible);
}

bool FooterOverlay::isStanding() const {
    return isVisible() && !m_footer->getOverlays().isMoving();
}

void FooterOverlay::keyBackClicked() {
    if (isVisible()) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        if (isStanding()) {
            m_footer->getOverlays().close();
        }
    }
}
