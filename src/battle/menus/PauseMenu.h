#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

struct FellowRank;

// What the player can look up or do while the battle waits.
class PauseMenu : public BattleMenu {
public:
    explicit PauseMenu(BattleRun& run);

protected:
    void goBack() override;
    bool makesWay() const override { return true; }

private:
    void addLines();
    // Of a quest that players who follow each other compete in.
    void addScores(const FellowRank& ranking);
    void addButtons(float offset);
};

}  // namespace Quest
