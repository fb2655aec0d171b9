#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// What members and their supporters do by themselves, to be read.
class SkillTextMenu : public BattleMenu {
public:
    explicit SkillTextMenu(BattleRun& run);

    static bool hasTexts(const Actor& ally);

protected:
    void goBack() override;
};

}  // namespace Quest
