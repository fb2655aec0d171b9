#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class Actor;
class CharacterScElm;

// Back in place after an attack: books what it has used up and earned.
class FinishStep : public Step {
public:
    explicit FinishStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    void bookAttack(Actor& actor);

    CharacterScElm& m_character;
    int m_ticks = 0;
};

}  // namespace Quest
