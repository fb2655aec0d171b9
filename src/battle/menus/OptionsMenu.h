#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// What the player hears and sees of the battles.
class OptionsMenu : public BattleMenu {
public:
    explicit OptionsMenu(BattleRun& run);

protected:
    void goBack() override;
};

}  // namespace Quest
