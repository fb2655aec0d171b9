#include "ui/scene/AskServer.h"

#include "ui/popup/RZCommunicationLayer.h"

ServerQuestion::ServerQuestion(engine::Node* asker, Waiting look)
    : m_asker(asker), m_overlay(RZCommunicationLayer::overwrapLayer(asker)) {
    m_overlay->setDimmed(look == Waiting::Dimmed);
}

RZHttpAgent& ServerQuestion::agent() {
    return RZCommunicationLayer::agent();
}

void ServerQuestion::end(std::function<void()> then) const {
    if (RZCommunicationLayer* const overlay = m_overlay.get()) {
        overlay->takeOff();
    }
    if (m_asker) {
        then();
    }
}
