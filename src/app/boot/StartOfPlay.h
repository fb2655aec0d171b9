#pragma once

#include "app/boot/BootStep.h"
#include "ui/scene/RZSceneBase.h"

// Offers to go on with a session that was interrupted, and leads to the home screen or the
// tutorial.
class StartOfPlay : public BootStep {
public:
    using BootStep::BootStep;

    // "outdated" is called when this version may not play any more.
    void start(std::function<void()> outdated);

private:
    // Who has drawn more at the festival than he may keep chooses first.
    void beginTutorial();
    void leadToStocks();
    void checkVersion();
    void leave();

    std::function<void()> m_outdated;
    engine::Ref<RZSceneBase> m_next;
};
