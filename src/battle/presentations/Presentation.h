#pragma once

#include <memory>

#include "battle/elements/ScreenElementManager.h"
#include "battle/run/Waits.h"

namespace Quest {

class Step;

// Stops the characters and plays one skill or cut-in.
class Presentation : public BaseScreenElement {
public:
    // It stays that long when the step is over; without a step it goes at once. Until so many ticks
    // have passed the characters go on, and the step waits.
    Presentation(BattleRun& run, std::unique_ptr<Step> step, int ticksAfter = 2,
                 int ticksBefore = 0);
    ~Presentation() override;

    void tick() override;
    bool isPlaying() const { return static_cast<bool>(m_step); }

private:
    std::unique_ptr<Step> m_step;
    int m_ticksAfter;
    int m_ticksBefore;
    bool m_hasStarted = false;
    Waits::Hold m_wait;
    // Only while the step runs.
    ScreenElementManager::Pause m_pause;
};

// It lies over an attack that goes on behind it.
class AttackCover : public Presentation {
    using Presentation::Presentation;
};
// What the attack has brought about waits until it can be seen.
bool isAttackCovered(const BattleRun& run);

}  // namespace Quest
