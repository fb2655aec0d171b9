/*
 * Gives panels their buttons and sends the player to other screens through the footer. A press
 * swells the button, waits, and then runs its action, and m_isPressed blocks other presses and
 * closing in between.
 */
#include "ui/frame/FooterPanel.h"

#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/FooterMenu.h"
#include "ui/layout/Layout.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZAttentionBadge.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

void FooterPanel::press(engine::Node& button, std::function<void()> action, float swollen) {
    if (!isStanding() || m_isPressed) {
        return;
    }
    SoundManager::playTapSE();
    m_isPressed = true;
    UIAnimation::buttonPushActionWithScale(&button, swollen, button.getScaleX());
    // Timed by the panel, since the button may be made anew under the finger.
    constexpr float kPushTime = 0.14f;  // as long as the button moves
    after(this, kPushTime, [this, action = std::move(action)] {
        // Has to be cleared before the action. canClose is false while it is set, so a close
        // button could otherwise never close the panel.
        m_isPressed = false;
        // The panel may have been hidden or begun to slide during the wait, and then the action is
        // dropped.
        if (isStanding()) {
            action();
        }
    });
}

RZMenu* FooterPanel::addButton(const rzlayout::Layout& layout, std::function<void()> action) {
    RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
    item->setCallback([this, item, action = std::move(action)] { press(*item, action); });
    RZMenu* menu = UtilityForLayout::packageCommonButton(item, BUTTON_PRIORITY);
    addChild(menu, 1);
    return menu;
}

RZMenu* FooterPanel::addWay(const rzlayout::Layout& layout, WayOut way) {
    return addButton(layout, [this, way] { goTo(way); });
}

RZMenu* FooterPanel::addCloseButton(const rzlayout::Layout& layout) {
    return addButton(layout, [this] { getFooter().getOverlays().close(); });
}

void FooterPanel::goTo(WayOut way) {
    isAt(way) ? void(getFooter().getOverlays().close()) : leave(way);
}

bool FooterPanel::isAt(WayOut way) const {
    return WaysOut::isAt(getFooter().getScene(), way);
}

void FooterPanel::leave(WayOut way, const MapGoal& goal) {
    // Without a next screen the player stays and the panel remains open.
    if (RZSceneBase* next = WaysOut::create(way, getFooter().getScene(), goal)) {
        getFooter().replaceScene(next);
    }
}

void FooterPanel::addBadge(int count, const rzlayout::Layout& layout) {
    // No badge is added when create returns null.
    if (RZAttentionBadge* badge = RZAttentionBadge::create(count)) {
        badge->setPosition(layout.getCenterPoint());
        addChild(badge, 2);
    }
}
