#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class Actor;
class CharacterScElm;

// Back in place after an attack: books what it has used up and earned.
class FinishStep : public Step {
public:
    // Who has only joined others has nothing to book.
    explicit FinishStep(CharacterScElm& character, bool hasAttacked = true)
        : m_character(character), m_hasAttacked(hasAttacked) {}

    void start() override;
    bool tick() override;

private:
    void bookAttack(Actor& actor);
    void showGuts();

    CharacterScElm& m_character;
    bool m_hasAttacked;
    int m_ticks = 0;
};

}  // namespace Quest
