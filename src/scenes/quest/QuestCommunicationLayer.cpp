/*
 * Lays a layer on top of the given node and lets a ship slide in on it; without a ship the layer
 * still counts as initialised.
 */
#include "scenes/quest/QuestCommunicationLayer.h"

#include "ui/animation/UIAnimation.h"
#include "ui/popup/LoadingShip.h"

void QuestCommunicationLayer::overwrapLayer(engine::Node* node) {
    if (auto* const layer = engine::make<QuestCommunicationLayer>()) {
        attach(layer, node, TOPMOST, TOPMOST);
    }
}

bool QuestCommunicationLayer::init() {
    if (!RZCommunicationLayer::init()) {
        return false;
    }
    if (engine::Node* const ship = createLargeLoadingShip()) {
        addChild(ship);
        UIAnimation::slidIn(ship);
    }
    return true;
}
