#pragma once

#include "battle/menus/BattleMenu.h"
#include "data/deck/TeamSkills.h"

namespace Quest {

// What the crew's points in common have reached; each skill tells more of itself.
class TeamSkillMenu : public BattleMenu {
public:
    explicit TeamSkillMenu(BattleRun& run);

protected:
    void goBack() override;

private:
    TeamSkills m_skills;
};

}  // namespace Quest
