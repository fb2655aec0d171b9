#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/flow/Waits.h"

namespace Quest {

class CharacterScElm;

// A character looks like another one, out of a flash of light.
class ChangeStep : public Step {
public:
    ChangeStep(CharacterScElm& character, orders::ChangeKind kind)
        : m_character(character), m_isSwap(kind == orders::ChangeKind::Change) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    bool m_isSwap;
    Waits::Hold m_wait;
    int m_ticks = 0;
    // The light hides it then.
    int m_change = 0;
    int m_end = 0;
};

}  // namespace Quest
