#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/presentations/CutInLook.h"
#include "battle/presentations/Presentation.h"

namespace Quest {

class CharacterScElm;

// What an attack begins with when its owner does something special: a cut-in, and all that his
// skill does for this and the later attacks of the turn.
class SpecialStep : public Step {
public:
    SpecialStep(CharacterScElm& character, const orders::Attack& attack);

    void start() override;
    bool tick() override;

private:
    bool isJoined() const { return !m_attack.partners.empty(); }
    std::vector<CutInLook> cutIns() const;
    void takeEffect();
    // Those who were tapped before strike along.
    void callPartners();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    // Whose skill it is; nobody's when nothing special happens any more.
    engine::Ref<Actor> m_owner;
    WeakPointer<Presentation> m_cutIn;
};

}  // namespace Quest
