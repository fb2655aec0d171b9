#pragma once

#include <array>

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"

class RZLabelAtlas;
class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace arenafight {

// How near a grand party's captain is to his skill.
class CaptainGauge : public FightElement {
public:
    CaptainGauge(FightView& view, Team team);
    bool goesOnDuringSkills() const override { return true; }
    Team team() const { return m_team; }
    // Where a swipe begins, a little larger than his picture.
    bool contains(const engine::Point& point) const;
    // Whether a finger rests there: a sign tells then if a swipe would count.
    void setHeld(bool isHeld) { m_isHeld = isHeld; }
    // The player can't call him in this fight.
    void lock() { m_isLocked = true; }

private:
    enum Sign { CHARGE, SHINE, FULL, SWIPE, WAITING, CHANGE, SIGNS };

    void move() override;
    void start(Sign sign);
    void show(Sign sign, bool isShown);
    void fill(float share);

    const Team m_team;
    // Children of the node.
    engine::Sprite* m_fill;
    engine::Node* m_face;
    engine::Sprite* m_cover;
    RZLabelAtlas* m_uses;  // may be missing, as the other one
    RZLabelAtlas* m_noUses;
    std::array<RZSSPlayer*, SIGNS> m_signs{};  // some are missing
    engine::Size m_size;
    float m_share = 0;
    double m_factor = 1;
    bool m_isHeld = false;
    bool m_isLocked = false;
};

}  // namespace arenafight
