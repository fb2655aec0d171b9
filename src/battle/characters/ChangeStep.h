#pragma once

#include "battle/characters/Step.h"
#include "battle/flow/Waits.h"

namespace Quest {

class CharacterScElm;

// A character looks like another one, out of a flash of light.
class ChangeStep : public Step {
public:
    explicit ChangeStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    Waits::Hold m_wait;
    int m_ticks = 0;
};

}  // namespace Quest
