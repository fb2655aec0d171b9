#pragma once

#include "arenafight/state/FightEvent.h"
#include "scenes/arenafight/FightElement.h"
#include "scenes/arenafight/HarmLook.h"
#include "ui/animation/RZSSPlayer.h"

class RZLabelAtlas;
namespace engine {
class Sprite;
}

namespace arenafight {

// What a blow has taken, in the size and colour that tell how it went.
class HarmNumber : public FightElement {
public:
    HarmNumber(FightView& view, const FightEvent& harm);
    bool goesOnDuringSkills() const override { return m_isOfSkill; }

private:
    void move() override;
    // Plays a look where the animation has a part for it, as soon as the part is seen.
    void playAt(std::string& part, const ChangeLook& look, int depth);

    FighterId m_attacker;
    RZSSPlayer* m_player;  // a child of the node
    std::string m_criticalPart;
    std::string m_advantagePart;
    ChangeLook m_advantage;
    int m_loopStart = -1;
    int m_loopEnd = -1;
    bool m_isOfSkill;
};

// What was healed; a cross beside it tells that it can't be.
class HealingNumber : public FightElement {
public:
    HealingNumber(FightView& view, const FightEvent& healing);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    // Children of the node; null where there is none.
    RZLabelAtlas* m_number;
    engine::Sprite* m_icon = nullptr;
    int m_ticks = 0;
};

}  // namespace arenafight
