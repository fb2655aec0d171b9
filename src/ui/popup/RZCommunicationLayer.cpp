/*
 * Stands between the HTTP agent and the player while requests run. An overlay registers with the
 * agent when it is attached; it then shows a busy sign, at once or after a delay, and turns a
 * failed request into a message with buttons whose choice goes back through a callback. Message
 * and busy sign exclude each other: a message hides the sign, and the sign returns after the
 * answer if the request is still under way. That works because m_isCommunicating records the state
 * of the request, not what is visible.
 */
#include "ui/popup/RZCommunicationLayer.h"

#include "engine/ColorLayer.h"
#include "net/Faq.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpAgent.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/deck_edit_log.h"
#include "text/initialize.h"
#include "text/shop.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/FreeSpace.h"
#include "ui/popup/NoticePopup.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/FindScreen.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"

namespace {

constexpr engine::Color4 kDimming{0, 0, 0, 128};

// The kind decides first; the status code counts only for kinds that have no title of their own,
// UnexpectedError among them.
std::string titleOf(const RequestPopup& popup) {
    switch (popup.kind) {
    case RequestPopup::Kind::CommunicationError: return {};
    case RequestPopup::Kind::Result: return popup.title;
    default: break;
    }
    switch (popup.statusCode) {
    case HTTP_STATUS_OPEN_PURCHASE: return rzresource::shop::EXIST_PURCHASED_INFO;
    case HTTP_STATUS_MAINTENANCE: return rzresource::common::UNDER_MAINTENANCE;
    default: return rzresource::common::ERROR_STR;
    }
}

std::string messageOf(const RequestPopup& popup) {
    switch (popup.kind) {
    case RequestPopup::Kind::CommunicationError:
        return rzresource::initialize::RETRY_UNDER_GOOD_NETWORK_CONDITION;
    case RequestPopup::Kind::Result: return popup.message;
    case RequestPopup::Kind::UnexpectedError:
        // Most often the phone has no room left then.
        return FreeSpace::isLow() ? rzresource::deck_edit_log::KEEP_FAILED
                                  : rzresource::common::UNEXPECTED_ERROR_MSG;
    default: break;
    }
    const ErrorReply& reply = popup.reply;
    // The text in the player's language comes first, then the server's general message, then,
    // except under maintenance, a stock text. With no translation, the message "Busy", status 500
    // and code 12, the result is "Busy", the tracking caption and "500(12)".
    std::string text = reply.translations[RZLanguage::getCurrentLanguage()];
    if (text.empty()) {
        text = reply.message;
    }
    // Maintenance is expected, and its title says enough.
    if (popup.statusCode != HTTP_STATUS_MAINTENANCE) {
        text += text.empty() ? rzresource::common::UNEXPECTED_ERROR.get() : "";
        text += rzresource::common::TRACKING_NO.get() + std::to_string(popup.statusCode) + "(" +
                std::to_string(reply.code) + ")";
    }
    return text;
}

// Turns the bit mask into button descriptions. Their order is that of the table, not of the bits:
// a mask of SUPPORT and OK gives a small OK first and then a medium SUPPORT. The tag carries the
// button type, which is how showPopup learns what was pressed.
std::vector<RZPopupWindow::ButtonInfo> buttonsOf(const RequestPopup& popup) {
    const std::pair<POPUP_BUTTON_TYPE, const rzresource::Resource&> captions[] = {
        {POPUP_BUTTON_OK, rzresource::initialize::OK},
        {POPUP_BUTTON_ABORT, rzresource::common::ABORT},
        {POPUP_BUTTON_RETRY, rzresource::initialize::RETRY},
        {POPUP_BUTTON_SUPPORT, rzresource::initialize::SUPPORT},
    };
    std::vector<RZPopupWindow::ButtonInfo> buttons;
    for (const auto& [button, caption] : captions) {
        if (popup.buttons & button) {
            buttons.push_back({.label = caption,
                               .tag = button,
                               .sizeType = button == POPUP_BUTTON_SUPPORT
                                               ? RZCommonButton::BUTTON_MEDIUM
                                               : RZCommonButton::BUTTON_SMALL});
        }
    }
    return buttons;
}

}  // namespace

// Gives null without a node or when the layer can't be made; the agent then keeps whatever overlay
// it had.
RZCommunicationLayer* RZCommunicationLayer::overwrapLayer(engine::Node* node, int tag, int zOrder) {
    auto* const layer = node ? engine::make<RZCommunicationLayer>() : nullptr;
    if (layer) {
        attach(layer, node, tag, zOrder);
    }
    return layer;
}

void RZCommunicationLayer::attach(RZCommunicationLayer* layer, engine::Node* node, int tag,
                                  int zOrder) {
    agent().setCommunicationLayer(layer);
    // A normal scene takes the overlay on its base layer. getInstance makes the same step, and the
    // two must stay alike or the overlay won't be found again.
    if (const auto* scene = dynamic_cast<const RZNormalScene*>(node)) {
        node = scene->getBaseLayer();
    }
    node->addChild(layer, zOrder, tag);
}

RZCommunicationLayer* RZCommunicationLayer::getInstance(const engine::Node* node, int tag) {
    if (const auto* scene = dynamic_cast<const RZNormalScene*>(node)) {
        node = scene->getBaseLayer();
    }
    // A child that has the tag but is of another type also counts as none.
    return node ? dynamic_cast<RZCommunicationLayer*>(node->getChildByTag(tag)) : nullptr;
}

void RZCommunicationLayer::unoverwrapLayer(const engine::Node* node, int tag) {
    if (RZCommunicationLayer* layer = getInstance(node, tag)) {
        layer->takeOff();
    }
}

void RZCommunicationLayer::takeOff() {
    // Done before the removal, which may delete this layer.
    agent().unsetCommunicationLayer(this);
    removeFromParent();
}

RZHttpAgent& RZCommunicationLayer::agent() {
    return RZHttpAgent::getInstance();
}

RZCommunicationLayer::~RZCommunicationLayer() {
    // Covers overlays that go away without takeOff, for instance together with their screen.
    agent().unsetCommunicationLayer(this);
}

bool RZCommunicationLayer::init() {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(TouchPriority::POPUP);
    m_dimming = engine::ColorLayer::create(kDimming);
    // The z order of -1 keeps the dimming behind the busy sign and the messages.
    addChild(m_dimming, -1);
    return true;
}

void RZCommunicationLayer::setDimmed(bool isDimmed) {
    m_dimming->setVisible(isDimmed);
}

// ---- the game is busy ---------------------------------------------------------------------------

engine::Node* RZCommunicationLayer::createCommunicatingPopup() {
    return RZLoadingPopup::createForConnect();
}

void RZCommunicationLayer::setCommunicatingPopupVisible(bool isVisible) {
    // A sign still waiting for its delay is dropped first, or it could turn up after it was
    // hidden.
    unschedule(&RZCommunicationLayer::exposeCommunicatingPopup);
    if (isVisible && !m_communicating) {
        // Made only now, since most requests are answered before it is needed.
        m_communicating = createCommunicatingPopup();
        m_communicating->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(m_communicating);
    }
    // Hiding a sign that was never made does nothing. Once made, it stays a child and is used
    // again.
    if (m_communicating) {
        m_communicating->setVisible(isVisible);
    }
}

void RZCommunicationLayer::showCommunicatingPopup(float delay) {
    // Set even when the sign comes later, so the back key is held from the start. Another call
    // restarts the delay.
    m_isCommunicating = true;
    unschedule(&RZCommunicationLayer::exposeCommunicatingPopup);
    if (delay > 0) {
        scheduleOnce(&RZCommunicationLayer::exposeCommunicatingPopup, delay);
    } else {
        exposeCommunicatingPopup(0);
    }
}

void RZCommunicationLayer::exposeCommunicatingPopup(float) {
    // An open message holds the sign back, and buttonPushed makes up for it afterwards. The sign
    // must be made visible before the animation, since that call is also what creates it.
    if (!m_message && !m_isQuiet) {
        setCommunicatingPopupVisible(true);
        UIAnimation::showPopup(m_communicating);
    }
}

void RZCommunicationLayer::closeCommunicatingPopup(bool animated) {
    m_isCommunicating = false;
    // Only a sign that can be seen is animated away. This branch goes past
    // setCommunicatingPopupVisible and therefore has to stop the timer itself.
    if (animated && m_communicating && m_communicating->isVisible()) {
        unschedule(&RZCommunicationLayer::exposeCommunicatingPopup);
        UIAnimation::closePopup(m_communicating);
    } else {
        setCommunicatingPopupVisible(false);
    }
}

// ---- messages -----------------------------------------------------------------------------------

void RZCommunicationLayer::showPopup(const RequestPopup& popup,
                                     std::function<void(POPUP_BUTTON_TYPE)> callback) {
    // A new message replaces the open one, whose callback is dropped without being called.
    if (m_message) {
        m_message->removeFromParent();
    }
    // Hides the sign but leaves m_isCommunicating as it is, so that buttonPushed can tell whether
    // to bring it back.
    setCommunicatingPopupVisible(false);
    m_buttons = popup.buttons;
    m_callback = std::move(callback);
    const auto push = [this](engine::MenuItem* item) {
        buttonPushed(static_cast<POPUP_BUTTON_TYPE>(item->getTag()));
    };
    m_message = NoticePopup{.title = titleOf(popup),
                            .message = messageOf(popup),
                            .buttons = buttonsOf(popup),
                            .action = push,
                            .priority = getTouchPriority() - 2}
                    .create();
    addChild(m_message);
    UIAnimation::showPopup(m_message);
}

void RZCommunicationLayer::buttonPushed(POPUP_BUTTON_TYPE button) {
    SoundManager::playTapSE();
    m_message->removeFromParent();
    // Message and callback are cleared before the callback runs, since it may show the next
    // message, which sets both anew. It comes last because it may also take this overlay away.
    m_message = nullptr;
    if (m_isCommunicating && !m_isQuiet) {
        setCommunicatingPopupVisible(true);
    }
    if (const auto callback = std::exchange(m_callback, {})) {
        callback(button);
    }
}

void RZCommunicationLayer::keyBackClicked() {
    if (m_message) {
        // Retry goes before OK: with Abort and Retry on offer, the back key retries. Abort and
        // Support are not chosen by it.
        for (const POPUP_BUTTON_TYPE button : {POPUP_BUTTON_RETRY, POPUP_BUTTON_OK}) {
            if (m_buttons & button) {
                BackKeyExecuteStatus::instance()->setIsDone(true);
                buttonPushed(button);
                return;
            }
        }
    } else if (m_isCommunicating) {
        // With no message but a request under way, the key is used up without effect.
        BackKeyExecuteStatus::instance()->setIsDone(true);
    }
}

// ---- ways out -----------------------------------------------------------------------------------

void RZCommunicationLayer::openSupportPage() {
    Faq::openURL();
}

void RZCommunicationLayer::goInitializeScene() {
    // Does nothing when this overlay isn't on a screen.
    if (RZSceneBase* const scene = findScreen(this)) {
        scene->goToTitle();
    }
}
