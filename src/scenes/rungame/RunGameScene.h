#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/EventHome.h"

// The entrance to the run: what the player may still try, and what there is to win.
class RunGameScene : public EventHome {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void show();
    void addTime();
    void addStart();
    void addButtons();
    void updateStart();

    void explain(const Then& then);
    void tellLostRun(const Then& then);
    void start();

    HeldResources m_resources;
    bool m_isGreeted = false;
    engine::Node* m_start = nullptr;  // a child
};
