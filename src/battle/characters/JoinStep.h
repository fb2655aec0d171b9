#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// Waits beside the target for whoever has completed a cooperation, and strikes with him. The hits
// are his.
class JoinStep : public Step {
public:
    explicit JoinStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    bool m_isStriking = false;
};

}  // namespace Quest
