#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// A hit that makes the character wince.
class RecoilStep : public Step {
public:
    explicit RecoilStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override { return --m_ticks > 0; }

private:
    CharacterScElm& m_character;
    int m_ticks = 3;
};

}  // namespace Quest
