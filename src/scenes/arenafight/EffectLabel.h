#pragma once

#include "arenafight/state/FightEvent.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace arenafight {

// What an effect of a skill does, from its choice until it is done.
class EffectLabel : public FightElement {
public:
    static constexpr int TICKS = 41;

    EffectLabel(FightView& view, const FightEvent& choice);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    RZSSPlayer* m_band;  // children of the node
    engine::Node* m_words;
    bool m_isHeld = false;
    int m_ticks = 0;
};

}  // namespace arenafight
