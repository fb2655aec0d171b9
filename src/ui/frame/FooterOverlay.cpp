/*
 * Makes the footer's menus from makers registered by kind, and gives them their touch priority,
 * visibility and back key. A kind without a maker yields null, which FooterOverlays treats as a
 * menu that doesn't open.
 */
#include "ui/frame/FooterOverlay.h"

#include <array>

#include "sound/SoundManager.h"
#include "ui/frame/FooterMenu.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"

namespace {

// The footer stays in reach.
constexpr int kTouchPriority = TouchPriority::FOOTER + 50;

std::array<FooterOverlay::Maker, FOOTER_OVERLAY_COUNT> g_makers;

}  // namespace

void FooterOverlay::setMaker(FOOTER_OVERLAY kind, Maker maker) {
    g_makers[kind] = std::move(maker);
}

FooterOverlay* FooterOverlay::create(FOOTER_OVERLAY kind, FooterMenu& footer) {
    return g_makers[kind] ? g_makers[kind](footer) : nullptr;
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
    // A closed menu is only hidden and stays a child of the footer, so its touches have to go off
    // with it.
    setTouchEnabled(isVisible);
}

bool FooterOverlay::isStanding() const {
    return isVisible() && !m_footer->getOverlays().isMoving();
}

void FooterOverlay::keyBackClicked() {
    if (isVisible()) {
        // The key counts as used even while the menu slides or refuses to close.
        BackKeyExecuteStatus::instance()->setIsDone(true);
        if (isStanding() && m_footer->getOverlays().close()) {
            SoundManager::playTapSE();
        }
    }
}
