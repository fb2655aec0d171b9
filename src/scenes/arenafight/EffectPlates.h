#pragma once

#include "arenafight/state/FightEvent.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace arenafight {

// What somebody's passive skill changes, and by how many levels, over him; a ball of light carries
// it to all whom it concerns.
class EffectPlate : public FightElement {
public:
    EffectPlate(FightView& view, const FightEvent& raise);
    FighterId id() const { return m_id; }

private:
    void move() override;
    void begin();

    const FighterId m_id;
    const FighterList m_targets;
    const std::string m_picture;
    const int m_level;
    // Children of the node.
    RZSSPlayer* m_player = nullptr;
    engine::Node* m_label = nullptr;
    int m_ticks = 0;
    bool m_hasBegun = false;
};

// Flies to a place on the panel.
class LightBall : public FightElement {
public:
    LightBall(FightView& view, const engine::Point& from, const engine::Point& to);

private:
    void move() override;

    const engine::Point m_from;
    const engine::Point m_way;
    RZSSPlayer* m_player = nullptr;  // a child of the node
    int m_step = 0;
};

// Those that concern everybody, and what only begins with a fall, have none.
void showPlate(FightView& view, const FightEvent& raise);

}  // namespace arenafight
