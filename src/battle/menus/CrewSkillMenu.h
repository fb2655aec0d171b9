#pragma once

#include "battle/menus/BattleMenu.h"
#include "ui/skill/CrewSkills.h"

namespace Quest {

// What members and their supporters do by themselves, to be read.
class CrewSkillMenu : public BattleMenu {
public:
    explicit CrewSkillMenu(BattleRun& run);

    static CrewSkills getSkills(const Battle& battle);

protected:
    void goBack() override;
};

}  // namespace Quest
