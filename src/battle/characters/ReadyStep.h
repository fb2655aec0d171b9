#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// Stands ready at its place until whoever has completed a cooperation lets it go, and then so many
// ticks more that all blows fall together.
class ReadyStep : public Step {
public:
    explicit ReadyStep(CharacterScElm& character) : m_character(character) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    int m_ticks = 0;
};

}  // namespace Quest
