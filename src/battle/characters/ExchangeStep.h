#pragma once

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/run/Waits.h"

namespace Quest {

class CharacterScElm;

// One of two captains who change places: he is gone in smoke, and stands where the other one was.
class ExchangeStep : public Step {
public:
    ExchangeStep(CharacterScElm& character, engine::Ref<Actor> other);

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    engine::Ref<Actor> m_other;
    Waits::Hold m_wait;
    bool m_isReturn = false;
    // Below 0 until the character vanishes.
    int m_ticks = 0;
};

}  // namespace Quest
