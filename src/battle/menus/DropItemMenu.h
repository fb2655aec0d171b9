#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// What the crew has found so far.
class DropItemMenu : public BattleMenu {
public:
    explicit DropItemMenu(BattleRun& run);

protected:
    void goBack() override;
};

}  // namespace Quest
