#pragma once

#include "battle/menus/BattleMenu.h"
#include "data/deck/TeamSkills.h"

class RZPopupWindow;

namespace Quest {

// What the crew's points in common have reached; each skill tells more of itself.
class TeamSkillMenu : public BattleMenu {
public:
    explicit TeamSkillMenu(BattleRun& run);

protected:
    void goBack() override;

private:
    void explain(int type);
    void closeExplanation();

    TeamSkills m_skills;
    RZPopupWindow* m_explanation = nullptr;
};

}  // namespace Quest
