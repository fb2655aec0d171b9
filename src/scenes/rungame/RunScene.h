#pragma once

#include <optional>

#include "data/rungame/Run.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class RZSSPlayer;
class RunHead;
class RunView;

// A run, which has been paid for. The player only taps.
class RunScene : public RZNormalScene {
public:
    void initAppearance() override;
    void update(float dt) override;
    void callBackForApplicationDidEnterBackground() override { pause(); }

    bool isRunning() const { return m_isRunning; }
    const Run& getRun() const { return *m_run; }

protected:
    void backButtonPressed() override;

private:
    void show();
    // The run goes on at the film's mark, at its end at the latest.
    void countDown(const char* film, const char* mark);
    void go();
    void pause();
    void leave();
    void end();

    HeldResources m_resources;
    std::optional<Run> m_run;
    bool m_isRunning = false;
    bool m_isFirstStep = false;  // after a countdown
    bool m_isTapped = false;
    // Children.
    RunView* m_view = nullptr;
    RunHead* m_head = nullptr;
    RZSSPlayer* m_countdown = nullptr;
};
