/*
 * Lists the team skills of the ally deck in a popup, and opens an explanation when one is pressed.
 * Going back leads to the effect list.
 */
#include "battle/menus/TeamSkillMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/EffectListMenu.h"
#include "battle/passives/CrewSkills.h"
#include "text/quest.h"
#include "ui/skill/SkillPopups.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
TeamSkillMenu::TeamSkillMenu(BattleRun& run)
    : BattleMenu(run, rzresource::quest::MENU_TEAM_SKILL),
      m_skills(crewSkillsOf(run.battle->quest.allyDeck)) {
    // Runs long after the constructor, so it reads m_skills from the menu. The pressed board's tag
    // is the skill's type.
    const auto press = [this](engine::MenuItem* board) {
        const int type = board->getTag();
        // A negative plus is passed on as 0.
        explain(SkillPopups::createTeamSkillDetailPopup(
            type, std::max(0, m_skills.getSkillPlus(type)), false, [this] { closeExplanation(); },
            EXPLANATION_PRIORITY));
    };
    RZPopupWindow* popup = SkillPopups::createTeamSkillListPopup(
        m_skills, press, [this] { goBack(); }, RZPopupWindow::DEFAULT_BUTTON_PRIORITY);
    popup->setPosition(BELOW_TITLE);
    slideIn(popup);
}

void TeamSkillMenu::goBack() {
    openNext<EffectListMenu>();
}

}  // namespace Quest
