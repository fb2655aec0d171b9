#pragma once

#include "ui/popup/RZCommunicationLayer.h"

// The overlay while a battle is fetched: a ship under sail, from the beginning to the end.
class QuestCommunicationLayer : public RZCommunicationLayer {
public:
    static void overwrapLayer(engine::Node* node);

    bool init() override;

    // Whatever the requests want.
    void showCommunicatingPopup(float) override {}
    void closeCommunicatingPopup(bool) override {}
};
