#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/elements/BaseScreenElement.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;
class Effect;

// Leaves the field for good: flies off it or, with an animation of its own, fades with that. An
// enemy is dead then; an ally waits outside until he may come back.
class FallStep : public Step {
public:
    FallStep(CharacterScElm& character, const orders::Fall& fall);

    void start() override;
    bool tick() override;

private:
    bool fly();
    bool fade();
    void finish();
    void dropSpoils();

    CharacterScElm& m_character;
    orders::Fall m_fall;
    engine::Point m_from;
    int m_delay = 0;
    int m_ticks = 0;
    WeakPointer<Effect> m_effect;
};

}  // namespace Quest
