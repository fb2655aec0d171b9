#pragma once

#include <memory>

#include "battle/elements/ScreenElementManager.h"
#include "battle/run/Waits.h"

namespace Quest {

class Step;

// Stops the characters and plays one skill or cut-in.
class Presentation : public BaseScreenElement {
public:
    // It stays that long when the step is over; without a step it goes at once.
    Presentation(BattleRun& run, std::unique_ptr<Step> step, int ticksAfter = 2);
    ~Presentation() override;

    void tick() override;

private:
    std::unique_ptr<Step> m_step;
    int m_ticksAfter;
    bool m_hasStarted = false;
    Waits::Hold m_wait;
    // Only while the step runs.
    ScreenElementManager::Pause m_pause;
};

}  // namespace Quest
