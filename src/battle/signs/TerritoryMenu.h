#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// What territories do, whom those in force are for and how long they last.
class TerritoryMenu : public BattleMenu {
public:
    explicit TerritoryMenu(BattleRun& run);

protected:
    void goBack() override;

private:
    RZPopupWindow* m_popup;
};

}  // namespace Quest
