#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class BoardGame;
class RZNormalScene;

// The pause on the board: where the player is, who waits there, what comes next, and the ways out.
class BoardMenu : public RZTouchStopLayer {
public:
    struct Ways {
        std::function<void()> suspend;
        std::function<void()> quit;
        std::function<void()> closed;
    };
    // Lies over the screen and goes by itself.
    static void open(RZNormalScene& screen, const BoardGame& game, const Ways& ways);
    bool init(RZNormalScene& screen, const BoardGame& game, const Ways& ways);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void addTitle();
    void addArea(const BoardGame& game);
    void addNextGoal();
    void addButtons();
    void showOptions();
    void askToSuspend();
    void askToQuit();
    void close(const std::function<void()>& way);

    RZNormalScene* m_screen = nullptr;
    engine::Node* m_content = nullptr;  // a child: all but the title
    int m_lapLevel = 0;
    Ways m_ways;
};
