#pragma once

#include <functional>
#include <string>

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"
#include "ui/animation/RZSSPlayer.h"

namespace arenafight {

// How one animation plays on the field. One that is missing has ended.
struct EffectLook {
    std::string file;
    int depth = 0;
    // Takes the place of "depth": 1 lies right before the figure, -1 right behind it.
    int besideFigure = 0;
    bool isMirrored = false;
    // It begins so many ticks later.
    int delay = 0;
    // Raised to the middle of the figure, or up to his bar.
    enum class Height { Feet, Middle, Bar } height = Height::Feet;
    engine::Point offset = {};
    RZSSTextureChangeData changes = {};
    // Parts of a skill go on while others are hidden.
    bool isOfSkill = false;
    bool follows = true;
};

// Plays an animation once, at a place or with a figure, and goes.
class FightEffect : public FightElement {
public:
    FightEffect(FightView& view, FighterId id, EffectLook look);
    FightEffect(FightView& view, const engine::Point& place, EffectLook look);

    bool goesOnDuringSkills() const override { return m_look.isOfSkill; }

private:
    void build();
    void move() override;
    void moveWithFigure();
    void strikeAtMarks();

    FighterId m_id = NOBODY;
    EffectLook m_look;
    RZSSPlayer* m_player = nullptr;  // a child of the node
    bool m_isPlaced = false;
};

}  // namespace arenafight
