#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// The fortress falls, and in the midst of it whoever was in it or was it stands at his place.
class LeaveFortressStep : public Step {
public:
    explicit LeaveFortressStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    int m_ticks = 0;
    // Since the fortress has opened.
    int m_ticksOut = 0;
};

}  // namespace Quest
