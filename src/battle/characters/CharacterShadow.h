#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"

namespace Quest {

class CharacterScElm;

// Under the feet of a character. A borrowed captain has one of its own, and a mark above it.
class CharacterShadow : public BaseScreenElement, public OfCharacter {
public:
    CharacterShadow(BattleRun& run, engine::Ref<Actor> actor);

    void tick() override;
    const Actor& bearer() const override { return *m_actor; }

private:
    engine::Ref<Actor> m_actor;
    WeakPointer<const CharacterScElm> m_character;
    // Of a borrowed captain; null for others. As the fortress he has neither, but the plain shadow.
    engine::Node* m_own = nullptr;
    engine::Node* m_mark = nullptr;
    engine::Node* m_plain = nullptr;
};

}  // namespace Quest
