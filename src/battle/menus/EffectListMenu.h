#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// Leads to the lists of the crew's abilities.
class EffectListMenu : public BattleMenu {
public:
    explicit EffectListMenu(BattleRun& run);

protected:
    void goBack() override;
};

}  // namespace Quest
