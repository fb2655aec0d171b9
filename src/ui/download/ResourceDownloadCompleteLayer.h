#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

// Ends a download with a reward: a tap on its button plays the gift, which a board names until the
// next tap. Then the layer goes and calls. Where nothing is left to get it goes by itself, too.
class ResourceDownloadCompleteLayer : public RZTouchStopLayer {
public:
    struct Events {
        // The board is next.
        std::function<void()> buttonPressed;
        std::function<void()> finished;
    };
    static ResourceDownloadCompleteLayer* create(int bonusCount, Events events);

    bool init(int bonusCount, Events events);
    using RZTouchStopLayer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    enum class State { Button, Effect, Board };

    void press();
    void showBoard();
    void finish();

    int m_bonusCount = 0;
    Events m_events;
    State m_state = State::Button;
    engine::Node* m_shown = nullptr;  // a child
};
