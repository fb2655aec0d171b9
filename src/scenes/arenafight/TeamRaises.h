#pragma once

#include <vector>

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"

namespace arenafight {

// What rises or falls for a whole team at once, in a row of its own.
class TeamRaises : public FightElement {
public:
    TeamRaises(FightView& view, Team team);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    const Team m_team;
    std::vector<int> m_levels;
};

}  // namespace arenafight
