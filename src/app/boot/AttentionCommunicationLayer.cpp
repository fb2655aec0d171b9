/*
 * Lies over the boot while the network works and shows one of two looks, chosen once in init: a
 * character with a ship, or the base class's popup. Notices take the place of the loading
 * animation: showNotice hides it and closeNotice brings it back. The character is the exception,
 * since once sent away it doesn't return.
 */
#include "app/boot/AttentionCommunicationLayer.h"

#include "app/boot/BootRetry.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/initialize.h"
#include "ui/popup/LoadingShip.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr float kBusyDelay = 0.5f;

}  // namespace

AttentionCommunicationLayer* AttentionCommunicationLayer::overwrapLayer(
    engine::Node* node, bool isAttentionMode, const std::string& characterName) {
    // Without a node nothing is made and null comes back, so callers have to test the result.
    auto* const layer =
        node ? engine::make<AttentionCommunicationLayer>(isAttentionMode, characterName) : nullptr;
    if (layer) {
        attach(layer, node, TOPMOST, TOPMOST);
    }
    return layer;
}

AttentionCommunicationLayer* AttentionCommunicationLayer::getInstance(const engine::Node* node,
                                                                      int tag) {
    // Gives null as well when the overlay found under the tag is a plain RZCommunicationLayer.
    return dynamic_cast<AttentionCommunicationLayer*>(RZCommunicationLayer::getInstance(node, tag));
}

bool AttentionCommunicationLayer::init(bool isAttentionMode, const std::string& characterName) {
    if (!RZCommunicationLayer::init()) {
        return false;
    }
    m_isAttentionMode = isAttentionMode;
    if (isAttentionMode) {
        addAttention(characterName);
    } else {
        // The qualified name matters: this class overrides the method with an empty body, so an
        // unqualified call would show nothing.
        RZCommunicationLayer::showCommunicatingPopup(kBusyDelay);
    }
    return true;
}

void AttentionCommunicationLayer::addAttention(const std::string& characterName) {
    const auto& layout = rzlayout::initialize::COMMON_TITLE_ATTENTION_FORMAT;
    m_character = engine::Sprite::create(formatText(layout.getFilename(), characterName));
    if (m_character) {
        m_character->setPosition(layout.getCenterPoint());
        addChild(m_character);
        // Set before the slide starts and cleared when it ends. Meanwhile sendCharacterAway does
        // nothing, so the two movements can't overlap.
        m_isSlidingIn = true;
        UIAnimation::slidIn(m_character, UIAnimation::kLocationRight,
                            engine::Call::create([this] { m_isSlidingIn = false; }));
    }
    m_ship = createLargeLoadingShip();
    if (m_ship) {
        addChild(m_ship);
        UIAnimation::slidIn(m_ship);
    }
}

void AttentionCommunicationLayer::sendCharacterAway() {
    if (m_character && !m_isSlidingIn) {
        UIAnimation::slidOut(m_character, UIAnimation::kLocationLeft);
        // Forgotten at once, so a second touch or a later hideLoadingAnim doesn't start the slide
        // again.
        m_character = nullptr;
    }
}

void AttentionCommunicationLayer::showLoadingAnim() {
    if (!m_isAttentionMode) {
        setCommunicatingPopupVisible(true);
    } else if (m_ship) {
        m_ship->setVisible(true);
    }
}

void AttentionCommunicationLayer::hideLoadingAnim() {
    if (!m_isAttentionMode) {
        setCommunicatingPopupVisible(false);
        return;
    }
    sendCharacterAway();
    if (m_ship) {
        m_ship->setVisible(false);
    }
}

void AttentionCommunicationLayer::showNotice(RZPopupWindow* popup, std::function<void()> back) {
    if (m_notice) {
        m_notice->removeFromParent();
    }
    hideLoadingAnim();
    m_notice = popup;
    m_back = std::move(back);
    addChild(popup);
    UIAnimation::showPopup(popup);
}

void AttentionCommunicationLayer::showNotice(const Popup& notice) {
    const Popup::Closing closing = [this](std::function<void()> then) {
        return [this, then = std::move(then)] {
            // Closing removes the popup, whose button may own this closure, so the next step is
            // copied to the stack first. It runs last, so a notice it opens isn't closed again
            // here.
            const auto next = then;
            SoundManager::playTapSE();
            closeNotice();
            if (next) {
                next();
            }
        };
    };
    showNotice(notice.create(TouchPriority::POPUP, closing), notice.getBack(closing));
}

void AttentionCommunicationLayer::closeNotice() {
    if (m_notice) {
        m_notice->removeFromParent();
        m_notice = nullptr;
        m_back = {};
        showLoadingAnim();
    }
}

void AttentionCommunicationLayer::goInitializeScene() {
    // The new boot scene would fail again at once.
    BootRetry::failed();
    RZCommunicationLayer::goInitializeScene();
}

bool AttentionCommunicationLayer::ccTouchBegan(engine::Touch* touch) {
    // A touch during the slide doesn't count; once one has counted, the flag stays set.
    m_isTouched = m_isTouched || !m_isSlidingIn;
    sendCharacterAway();
    return RZCommunicationLayer::ccTouchBegan(touch);
}

void AttentionCommunicationLayer::keyBackClicked() {
    // Popups of the base class come first. A notice without a "back" swallows the key: neither
    // branch runs.
    if (isShowingMessagePopup() || !m_notice) {
        RZCommunicationLayer::keyBackClicked();
    } else if (m_back) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        // Copied because the call may close the notice, which empties m_back while it would still
        // be running.
        const auto back = m_back;
        back();
    }
}
