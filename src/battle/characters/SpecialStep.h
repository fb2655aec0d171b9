#pragma once

#include <memory>
#include <vector>

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/presentations/CutInLook.h"
#include "battle/presentations/Presentation.h"
#include "battle/special/SpecialConditions.h"

namespace Quest {

class AttackStep;
class CharacterScElm;

// An attack whose owner does something special first: all that his skill does for this and the
// later attacks of the turn. Those who join him are seen in a cut-in, and strike in the same
// moment.
class SpecialStep : public Step {
public:
    SpecialStep(CharacterScElm& character, const orders::Attack& attack);
    // Lets go whoever still waits for him.
    ~SpecialStep() override;

    // To be called before the step, as he runs to his target: a last tap acts from then on.
    void setOut();
    void start() override;
    bool tick() override;

private:
    bool isJoined() const { return !m_attack.partners.empty(); }
    std::vector<CutInLook> cutIns() const;
    void use(Actor& owner, Special special);
    void callPartners();
    // Those who strike together stand ready, and run up so that all their blows fall together.
    bool runUp();
    bool areAllReady();
    void startTogether();
    void letPartnersGo();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    // Whose skill it is; nobody's when nothing special happens any more.
    engine::Ref<Actor> m_owner;
    WeakPointer<Presentation> m_cutIn;
    bool m_hasBegun = false;
    int m_ticksWaiting = 0;
    int m_ticksToStart = 0;
    std::unique_ptr<Step> m_run;
    bool m_hasStarted = false;
    bool m_isThere = false;
    std::unique_ptr<AttackStep> m_strike;
};

}  // namespace Quest
