/*
 * Shows one detail popup over a touch-stop layer and takes the whole layer away when it is closed.
 * The OK button and the back key both lead to close(), which plays the closing animation, then
 * tells the caller and removes the layer. m_isEnabled lets just the first of these through.
 */
#include "ui/popup/WebStorePurchasedPopupLayer.h"

#include "engine/Actions.h"
#include "sound/SoundManager.h"
#include "text/shop.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

WebStorePurchasedPopupLayer* WebStorePurchasedPopupLayer::create(std::function<void()> closed,
                                                                 int priority, bool isBlack) {
    return engine::make<WebStorePurchasedPopupLayer>(std::move(closed), priority, isBlack);
}

bool WebStorePurchasedPopupLayer::init(std::function<void()> closed, int priority, bool isBlack) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_closed = std::move(closed);
    setTouchPriority(priority);
    setKeyEnabled(true);
    if (isBlack) {
        addBlackLayer();
    }
    // The popup gets 1 less than the layer, so its button is asked before the layer stops the
    // touch.
    m_popup = UtilityForPopup::createDetailPopup(
        rzresource::shop::PURCHASING_FINISHED, rzresource::shop::WEB_STORE_PURCHASED_DESC,
        [this] { close(); }, priority - 1);
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_popup);
    UIAnimation::showPopup(m_popup);
    return true;
}

void WebStorePurchasedPopupLayer::close() {
    // Reads and clears the flag in one step: a second tap or back key during the closing animation
    // ends here, and m_closed runs once.
    if (!std::exchange(m_isEnabled, false)) {
        return;
    }
    SoundManager::playTapSE();
    // The callback comes before the removal, which can destroy this layer and m_closed with it.
    UIAnimation::closePopup(m_popup, engine::Call::create([this] {
                                if (m_closed) {
                                    m_closed();
                                }
                                removeFromParent();
                            }));
}

void WebStorePurchasedPopupLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close();
}
