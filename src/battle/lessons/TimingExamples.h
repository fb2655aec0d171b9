#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

// A tap at the right moment and one that comes too late, in turn, until the player has seen enough.
class TimingExamples : public RZTouchStopLayer {
public:
    static TimingExamples* show(engine::Node& screen, std::function<void()> done);

    bool init(std::function<void()> done);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    enum Example { InTime, TooLate };

    void play(Example example);
    // Lets the player go on from now on.
    void addButton();
    void finish();

    std::function<void()> m_done;
    // Children of the layer.
    engine::Node* m_film = nullptr;
    engine::Node* m_button = nullptr;
};
