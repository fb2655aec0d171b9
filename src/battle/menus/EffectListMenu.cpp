/*
 * Builds a popup with three buttons in its constructor: back to the pause menu, the team skills
 * and the crew skills. The local helper adds each button with the gap above it, so the calls run
 * from the bottom of the popup to its top.
 */
#include "battle/menus/EffectListMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/CrewSkillMenu.h"
#include "battle/menus/PauseMenu.h"
#include "battle/menus/TeamSkillMenu.h"
#include "text/deck_select.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
EffectListMenu::EffectListMenu(BattleRun& run)
    : BattleMenu(run, rzresource::quest::MENU_SKILL_LIST) {
    using namespace rzresource;
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {303, 0});
    const auto add = [popup](const std::string& text, const TapAction& press, bool isEnabled) {
        popup->addButton(RZPopupWindow::createButton(
            RZPopupWindow::ButtonInfo{
                .label = text, .isEnabled = isEnabled, .sizeType = RZCommonButton::BUTTON_LARGE},
            press));
        popup->addHeight(RZPopupWindow::MARGIN / 2);
    };
    add(
        quest::BACK, [this] { goBack(); }, true);
    add(
        quest::MENU_TEAM_SKILL, [this] { openNext<TeamSkillMenu>(); }, true);
    // The button stays in place but is disabled when there is no crew skill to list, so that
    // nobody is led to an empty list.
    add(
        deck_select::MEMBER_SKILL_POPUP_TITLE, [this] { openNext<CrewSkillMenu>(); },
        !CrewSkillMenu::getSkills(*run.battle).rows.empty());
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->resizeHeight();
    slideIn(popup);
}

void EffectListMenu::goBack() {
    openNext<PauseMenu>();
}

}  // namespace Quest
