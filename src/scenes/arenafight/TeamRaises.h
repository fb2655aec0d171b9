#pragma once

#include <vector>

#include "arenafight/state/FightEvent.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace arenafight {

// What rises or falls for a whole team at once, in a row of its own.
class TeamRaises : public FightElement {
public:
    TeamRaises(FightView& view, Team team);
    bool goesOnDuringSkills() const override { return true; }

    static bool areFor(int raise);
    // A raise that was cancelled goes with a flash.
    void flash(const FightEvent& end);

private:
    void move() override;

    const Team m_team;
    std::vector<int> m_levels;
    // Children of the node.
    engine::Node* m_icons;
    std::vector<RZSSPlayer*> m_flashes;
};

}  // namespace arenafight
