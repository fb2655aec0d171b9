/*
 * A press runs through selected, then perhaps heldLong, then unselected and activate, and
 * isTappable decides at each step whether callbacks may run. Every accepted tap or long hold calls
 * tapped, which starts a rest of m_tapGuardTime seconds. With m_delaysQuickTap set, a short press
 * acts through a delayed action instead of at once.
 */
#include "ui/widgets/RZMenuItemSprite.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/GLView.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int64_t kQuickTapMs = 500;
constexpr float kQuickTapDelay = 0.2f;
constexpr int kWaitingTap = 7001;

}  // namespace

RZMenuItemSprite* RZMenuItemSprite::createWithFileName(const std::string& fileName) {
    return create(UtilityForLayout::safeCreateForCCSprite(fileName));
}

RZMenuItemSprite* RZMenuItemSprite::create(engine::Node* normal, engine::Node* selected,
                                           engine::Node* disabled) {
    return engine::make<RZMenuItemSprite>(normal, selected, disabled);
}

bool RZMenuItemSprite::init(engine::Node* normal, engine::Node* selected, engine::Node* disabled) {
    return initWithImages(normal, selected, disabled, {});
}

void RZMenuItemSprite::setCallback(const TapAction& action) {
    m_tap = action;
    MenuItem::setCallback({this, &RZMenuItemSprite::run});
}

void RZMenuItemSprite::tapped() {
    m_isTapGuarded = true;
    // A rest that still runs is begun anew: with a guard time of 1, calls at 0 and 0.6 seconds end
    // it at 1.6, not at 1.
    unschedule(&RZMenuItemSprite::endRest);
    scheduleOnce(&RZMenuItemSprite::endRest, m_tapGuardTime);
}

void RZMenuItemSprite::selected() {
    m_pressTimeMs = Clock::monotonicMilliseconds();
    m_isHeldLong = false;
    ImageMenuItem::selected();
    // Without a long tap action no timer runs, so a long hold still counts as a plain tap.
    if (m_longTap) {
        scheduleOnce(&RZMenuItemSprite::heldLong, KorvelCommon::m_long_touch_time);
    }
    if (isTappable()) {
        m_beginTap(this);
    }
}

void RZMenuItemSprite::heldLong(float) {
    // This makes isTappable false until the next selected, so the release neither calls the end
    // action nor activates the item.
    m_isHeldLong = true;
    m_longTap(this);
    tapped();
}

void RZMenuItemSprite::unselected() {
    ImageMenuItem::unselected();
    unschedule(&RZMenuItemSprite::heldLong);
    if (isTappable()) {
        m_endTap(this);
    }
}

void RZMenuItemSprite::activate() {
    if (!isTappable()) {
        return;
    }
    // The rest begins before the action does, so it covers the time that a quick tap waits.
    tapped();
    if (m_delaysQuickTap) {
        RZCommonMenu::setTouchLockTime();
        // Pressed at 1000 ms and released at 1300, the tap is quick and waits; released at 1600 it
        // acts at once.
        if (Clock::monotonicMilliseconds() - m_pressTimeMs < kQuickTapMs) {
            // Acts later, unless something covers the screen until then.
            const auto act = [this, drops = engine::GLView::instance().countDrops()] {
                if (drops == engine::GLView::instance().countDrops()) {
                    // Goes past the check in activate, which would refuse: this very tap has
                    // started the rest.
                    activateNow(0);
                }
            };
            engine::Action* const waiting = runAction(engine::Sequence::create(
                {engine::Delay::create(std::min(m_tapGuardTime, kQuickTapDelay)),
                 engine::Call::create(act)}));
            waiting->setTag(kWaitingTap);
            return;
        }
    }
    ImageMenuItem::activate();
}

void RZMenuItemSprite::onExit() {
    // A tap that still waits was meant for the screen as it is now.
    stopActionByTag(kWaitingTap);
    ImageMenuItem::onExit();
}

void RZMenuItemSprite::enableTapAnimation() {
    setBeginTapTarget({this, &RZMenuItemSprite::tapAnimation});
}

void RZMenuItemSprite::tapAnimation() {
    setAnchorPointToCenter();
    UIAnimation::buttonPushAction(
        this, engine::Call::create(this, &RZMenuItemSprite::setAnchorPointToOriginal));
}

void RZMenuItemSprite::setAnchorPointToCenter() {
    // A second press during the bounce finds the anchor already saved. Saving again would take the
    // middle for the original.
    if (!m_originalAnchor) {
        m_originalAnchor = getAnchorPoint();
        UtilityForLayout::keepPositionAndChangeAnchorPoint(this, {0.5f, 0.5f});
    }
}

void RZMenuItemSprite::setAnchorPointToOriginal() {
    if (m_originalAnchor) {
        UtilityForLayout::keepPositionAndChangeAnchorPoint(this, *m_originalAnchor);
        m_originalAnchor.reset();
    }
}
