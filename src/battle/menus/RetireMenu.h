#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// Asks whether the player really wants to leave the battle.
class RetireMenu : public BattleMenu {
public:
    explicit RetireMenu(BattleRun& run);

protected:
    void goBack() override;

private:
    void retire();
};

}  // namespace Quest
