#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// Strikes along with whoever has completed a cooperation. The hits are his.
class JoinStep : public Step {
public:
    explicit JoinStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
};

}  // namespace Quest
