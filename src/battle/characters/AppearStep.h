/*
 * Fades a character in tick by tick, keeping an Entrance hold from its construction until the step
 * is destroyed.
 */
#pragma once

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"

namespace Quest {

class CharacterScElm;

// An enemy fades in.
class AppearStep : public Step {
public:
    explicit AppearStep(CharacterScElm& character);

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    Waits::Hold m_wait;
    int m_length = 0;
    int m_ticks = 0;
};

}  // namespace Quest
