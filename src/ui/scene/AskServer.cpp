/*
 * Covers the asker's screen with a communication layer, sends the request, and continues once the
 * answer is in. Asker and overlay are held weakly, since either may be gone by then.
 */
#include "ui/scene/AskServer.h"

#include "data/start/StartSync.h"
#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/TouchPriority.h"

namespace {

// Over the screen that the asker lies in, never on himself: he may be hidden, or lie below a popup.
RZCommunicationLayer* createOverlay(engine::Node* asker) {
    const engine::Node* part = asker;
    engine::Node* node = asker;
    // Climbs to the screen; "part" ends up as the screen's direct child that holds the asker, or
    // the asker itself if he is the screen.
    while (node && !dynamic_cast<RZNormalScene*>(node)) {
        part = node;
        node = node->getParent();
    }
    auto* const screen = static_cast<RZNormalScene*>(node);
    if (!screen) {
        return RZCommunicationLayer::overwrapLayer(asker);
    }
    const bool isOfContent = asker == screen || part == screen->getBaseLayer();
    if (isOfContent && !RZTouchStopLayer::isOver(screen)) {
        return RZCommunicationLayer::overwrapLayer(screen);
    }
    // Popups lie over the screen and its frame, and the question over them.
    auto* const overlay = engine::make<RZCommunicationLayer>();
    RZCommunicationLayer::agent().setCommunicationLayer(overlay);
    screen->addLayerAboveAllFront(overlay);
    return overlay;
}

}  // namespace

ServerQuestion::ServerQuestion(engine::Node* asker, Waiting look)
    : m_asker(asker), m_overlay(createOverlay(asker)) {
    m_overlay->setTouchPriority(TouchPriority::ABOVE_ALL);
    m_overlay->setDimmed(look == Waiting::Dimmed);
    m_overlay->setQuiet(look == Waiting::Unseen);
}

RZHttpAgent& ServerQuestion::agent() {
    return RZCommunicationLayer::agent();
}

bool ServerQuestion::begin(const std::function<void()>& request, bool isTold) const try {
    request();
    return true;
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "ServerQuestion", "%s", fault.what());
    RZCommunicationLayer* const overlay = m_overlay.get();
    if (!overlay) {
        throw;  // the answer came before the fault
    }
    // askServerFor() passes the failure on to the asker in this case. Otherwise a popup reports
    // it, and the overlay stays until its button is pressed.
    if (isTold) {
        overlay->takeOff();
    } else {
        overlay->showPopup({.kind = RequestPopup::Kind::UnexpectedError},
                           [overlay](POPUP_BUTTON_TYPE) { overlay->takeOff(); });
    }
    return false;
}

void ServerQuestion::end(std::function<void()> then) const {
    // The callback holds its own copy of the question, because the caller's may be gone when the
    // fetch ends. The overlay is taken off even if the asker no longer exists.
    StartSync::fetchMarked(agent(), [question = *this, then = std::move(then)](RZHttpAgent&, int) {
        if (RZCommunicationLayer* const overlay = question.m_overlay.get()) {
            overlay->takeOff();
        }
        if (question.m_asker) {
            then();
        }
    });
}
