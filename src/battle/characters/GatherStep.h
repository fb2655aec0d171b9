#pragma once

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"

namespace Quest {

class CharacterScElm;

// The party becomes one figure, or falls apart again: each member fades, and comes back in its new
// place and look.
class GatherStep : public Step {
public:
    GatherStep(CharacterScElm& character, bool fallsApart)
        : m_character(character), m_fallsApart(fallsApart) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    const bool m_fallsApart;
    Waits::Hold m_wait;
    int m_ticks = 0;
};

}  // namespace Quest
