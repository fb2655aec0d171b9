#pragma once

#include "arenafight/state/FightEvent.h"
#include "arenafight/state/FightState.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace arenafight {

// What somebody's passive skill changes, and by how many levels, over his chip; a ball of light
// carries it to all whom it concerns. Until then their chips don't count it.
class EffectPlate : public FightElement {
public:
    EffectPlate(FightView& view, const FightEvent& raise) : FightElement(view), m_raise(raise) {}
    bool goesOnDuringSkills() const override { return true; }

    FighterId id() const { return m_raise.by; }
    int raise() const { return m_raise.value; }
    int value() const { return m_raise.detail; }
    // False once the raise is gone again.
    bool carriesTo(FighterId id) const;

private:
    void move() override;
    void begin();
    void leave();
    engine::Point placeOfSource() const;

    const FightEvent m_raise;
    // Children of the node.
    RZSSPlayer* m_player = nullptr;
    engine::Node* m_label = nullptr;
    int m_ticks = 0;
    bool m_hasBegun = false;
    bool m_isHeld = false;
};

// Flies to a place on the panel.
class LightBall : public FightElement {
public:
    LightBall(FightView& view, const engine::Point& from, const engine::Point& to);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    const engine::Point m_from;
    const engine::Point m_way;
    RZSSPlayer* m_player = nullptr;  // a child of the node
    int m_step = 0;
    bool m_isHeld = false;
};

// False for whom it doesn't concern, and once the raise is gone again.
bool isRaisedBy(const FightState& fight, const FightEvent& raise, FighterId id);
// Raises of whole teams have no plate, and those of the other team only before the fight.
void showPlate(FightView& view, const FightEvent& raise);

}  // namespace arenafight
