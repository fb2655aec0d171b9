#pragma once

#include <memory>

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/presentations/Presentation.h"

namespace Quest {

class AttackStep;
class CharacterScElm;
class RushTapButton;

// Strike after strike, as long as the player's taps are well timed. A missed one is followed by the
// last.
class RushStep : public Step {
public:
    RushStep(CharacterScElm& character, const orders::Attack& attack);
    ~RushStep() override;

    void start() override;
    bool tick() override;

private:
    void strike();
    // The cut-in of a well timed last strike is due.
    bool isCutInDue();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    WeakPointer<Presentation> m_cutIn;
    std::unique_ptr<AttackStep> m_strike;
    WeakPointer<RushTapButton> m_button;
    bool m_hasShownCutIn = false;
    // Those before him have left nobody to strike.
    bool m_isVain = false;
};

}  // namespace Quest
