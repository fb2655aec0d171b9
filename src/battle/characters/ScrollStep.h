#pragma once

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;

// On to the next wave: an ally runs off the field and jumps back into its place, one after the
// other.
class ScrollStep : public Step {
public:
    ScrollStep(CharacterScElm& character, int ticks);

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    int m_runTicks;
    int m_jumpStart;
    int m_ticks = 0;
    Waits::Hold m_wait;
};

}  // namespace Quest
