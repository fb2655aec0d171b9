#pragma once

#include <cstdint>
#include <random>
#include <string>

#include "battle/flow/DirectorState.h"
#include "battle/run/Waits.h"

namespace Quest {

class BattleRun;

// Without a screen nothing takes its time. So the director waits a while for this and that, in each
// battle for something else, which must change nothing.
class SlowSights {
public:
    explicit SlowSights(uint32_t seed) : m_dice(seed) {}

    void tick(BattleRun& run);
    // The battle goes.
    void stop();

private:
    int roll(int least, int most);

    std::mt19937 m_dice;
    Waits::Hold m_hold;
    int m_ticksLeft = 0;
    DirectorState m_state = DirectorState::Initialized;
};

// What holds in every battle, whatever happens in it.
class Lasting {
public:
    // Empty while all is well.
    std::string fault(const BattleRun& run);

private:
    DirectorState m_state = DirectorState::Initialized;
    int m_lastWave = -1;
};

}  // namespace Quest
