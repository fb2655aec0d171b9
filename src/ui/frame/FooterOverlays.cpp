/*
 * Runs one menu at a time through slideIn, hasOpened, close and hasClosed, with m_open pointing to
 * it from the first step to the last. A menu asked for while another stands waits in m_pending
 * until hasClosed slides it in. Menus are created once and then hidden and reused.
 */
#include "ui/frame/FooterOverlays.h"

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/GLView.h"
#include "engine/NotificationCenter.h"
#include "ui/frame/FooterMenu.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZPopupEditBox.h"

namespace {

constexpr float kDuration = 0.2f;
constexpr uint8_t kDimmed = 179;
constexpr engine::Point kOutside{UtilityForKorvel::getWinSize().width, 0};

void call(std::function<void()>& function) {
    // Emptied before the call, so the function may store a new one in its place.
    if (const auto called = std::exchange(function, {})) {
        called();
    }
}

}  // namespace

void FooterOverlays::open(FOOTER_OVERLAY kind, std::function<void()> then) {
    if (isOpen(kind)) {
        return;
    }
    if (!m_open) {
        slideIn(kind, std::move(then));
    } else if (m_isClosing || close()) {
        m_pending = {kind, std::move(then)};
    }
}

void FooterOverlays::slideIn(FOOTER_OVERLAY kind, std::function<void()> then) {
    FooterOverlay*& overlay = m_overlays[kind];
    if (!overlay && (overlay = FooterOverlay::create(kind, m_footer))) {
        m_footer.addChild(overlay, FooterMenu::DEPTH_OVERLAY);
    }
    m_then = std::move(then);
    // No menu could be made, so the caller goes on at once and hasClosed runs the close callback.
    if (!overlay) {
        call(m_then);
        hasClosed();
        return;
    }
    dim();
    m_open = overlay;
    m_isMoving = true;
    // A doubled tap on the footer's button doesn't close it again.
    engine::GLView::instance().dropSecondTap();
    overlay->setVisible(true);
    overlay->setPosition(kOutside);
    overlay->willOpen();
    overlay->runAction(engine::Sequence::create(
        {engine::MoveTo::create(kDuration, {}), engine::Call::create([this] { hasOpened(); })}));
    // Closes the keyboard of a text that is being written.
    engine::NotificationCenter::instance().post(RZPopupEditBox::kClose);
}

void FooterOverlays::hasOpened() {
    // Cleared first, so that the callbacks below can close the menu again.
    m_isMoving = false;
    FooterOverlay* const opened = m_open;
    call(m_then);
    opened->hasOpened();
}

bool FooterOverlays::close() {
    // Not with something in the menu that would go on taking all touches.
    if (!m_open || m_isMoving || !m_open->canClose() || RZTouchStopLayer::isOver(m_open)) {
        return false;
    }
    m_isMoving = m_isClosing = true;
    m_open->runAction(engine::Sequence::create({engine::MoveTo::create(kDuration, kOutside),
                                                engine::Call::create([this] { hasClosed(); })}));
    undim();
    return true;
}

void FooterOverlays::hasClosed() {
    m_isMoving = m_isClosing = false;
    if (m_open) {
        m_open->setVisible(false);
        m_open = nullptr;
    }
    // The close callback is left out between two menus, as it is meant for the last one.
    if (m_pending) {
        Pending next = *std::exchange(m_pending, {});
        slideIn(next.kind, std::move(next.then));
    } else if (m_closed) {
        m_closed();
    }
}

void FooterOverlays::dim() {
    // Keeps it to one dimming layer at most.
    undim();
    engine::ColorLayer* const dimming = UtilityForScene::createBlackBackground(0);
    dimming->runAction(engine::FadeTo::create(kDuration, kDimmed));
    m_footer.addChild(m_dimming = dimming, FooterMenu::DEPTH_DIMMING);
}

void FooterOverlays::undim() {
    if (m_dimming) {
        m_dimming->removeFromParent();
        m_dimming = nullptr;
    }
}
