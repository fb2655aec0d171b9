#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;

// Flies off the field. An enemy is dead then; an ally waits outside until he may come back.
class FallStep : public Step {
public:
    FallStep(CharacterScElm& character, const orders::Fall& fall);

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    orders::Fall m_fall;
    engine::Point m_from;
    int m_delay = 0;
    int m_ticks = 0;
};

}  // namespace Quest
