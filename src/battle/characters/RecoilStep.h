#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// A hit that makes the character wince.
class RecoilStep : public Step {
public:
    RecoilStep(CharacterScElm& character, const orders::KnockBack& blow);

    void start() override;
    bool tick() override { return --m_ticks > 0; }

private:
    CharacterScElm& m_character;
    int m_ticks;
};

}  // namespace Quest
