#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

// Under the feet of a character. A borrowed captain has one of its own, and a mark above it.
class CharacterShadow : public BaseScreenElement {
public:
    CharacterShadow(BattleRun& run, engine::Ref<Actor> actor);

    void tick() override;

private:
    engine::Ref<Actor> m_actor;
};

}  // namespace Quest
