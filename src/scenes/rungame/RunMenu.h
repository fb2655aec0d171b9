#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;

// The menu of a run, which stands still meanwhile.
class RunMenu : public RZTouchStopLayer {
public:
    struct Answers {
        std::function<void()> closed;
        std::function<void()> givenUp;
    };
    // Lies over the screen and goes by itself.
    static void open(RZNormalScene& screen, const Answers& answers);
    bool init(RZNormalScene& screen, const Answers& answers);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void addName();
    void addButtons();
    void askToGiveUp();
    void close();

    RZNormalScene* m_screen = nullptr;
    Answers m_answers;
    engine::Node* m_content = nullptr;  // a child
};
