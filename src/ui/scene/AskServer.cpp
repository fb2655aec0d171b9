#include "ui/scene/AskServer.h"

#include "data/start/StartSync.h"
#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/TouchPriority.h"

namespace {

// Popups lie over the screen and its frame, and the question of a screen over them.
RZCommunicationLayer* createOverlay(engine::Node* asker) {
    auto* const screen = dynamic_cast<RZNormalScene*>(asker);
    if (!screen || !RZTouchStopLayer::isOver(screen)) {
        return RZCommunicationLayer::overwrapLayer(asker);
    }
    if (RZCommonMenu* const frame = screen->getCommonMenu()) {
        return RZCommunicationLayer::overwrapLayer(frame);
    }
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

bool ServerQuestion::begin(const std::function<void()>& request) const try {
    request();
    return true;
} catch (const litesql::Except& fault) {
    RZCommunicationLayer* const overlay = m_overlay.get();
    if (!overlay) {
        throw;  // by whoever heard the answer
    }
    logMessage(LogLevel::Error, "ServerQuestion", "%s", fault.what());
    overlay->takeOff();
    return false;
}

void ServerQuestion::end(std::function<void()> then) const {
    StartSync::fetchMarked(agent(), [question = *this, then = std::move(then)](RZHttpAgent&, int) {
        if (RZCommunicationLayer* const overlay = question.m_overlay.get()) {
            overlay->takeOff();
        }
        if (question.m_asker) {
            then();
        }
    });
}
