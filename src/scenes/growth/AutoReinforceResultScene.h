#pragma once

#include "data/growth/AutoReinforceManager.h"
#include "framework/core/WeakPointer.h"
#include "ui/scene/RZNormalScene.h"

class RZCommunicationLayer;

// Runs the power-ups of the plan, one after the other, and shows what has become of everybody.
class AutoReinforceResultScene : public RZNormalScene {
public:
    AutoReinforceResultScene() = default;

protected:
    // After an interruption the rest of the plan isn't run: only what was done is shown.
    explicit AutoReinforceResultScene(bool isInterrupted) : m_isInterrupted(isInterrupted) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Result = AutoReinforceManager::Result;

    void run();
    void stepDone();
    void ended(Result result);
    void showResults();
    // Nothing may be touched while somebody grows.
    void putOverlayOn();
    void takeOverlayOff();

    const bool m_isInterrupted = false;
    WeakPointer<RZCommunicationLayer> m_overlay;
    engine::Node* m_ship = nullptr;  // a child, as long as somebody grows
};

class ResumedAutoReinforceScene : public AutoReinforceResultScene {
public:
    ResumedAutoReinforceScene() : AutoReinforceResultScene(true) {}
};
