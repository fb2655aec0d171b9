#include "battle/menus/EffectListMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/PauseMenu.h"
#include "framework/core/Log.h"
#include "text/deck_select.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

bool hasListedSkills(const Actor& ally) {
    return ally.potentialSkillEnabled || ally.supportActor ||
           (ally.memberSkillEnabled && !ally.hasCaptainMark());
}

}  // namespace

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
        quest::MENU_TEAM_SKILL,
        [this] {
            notBuilt("team skills in battle");
            openNext<EffectListMenu>();
        },
        true);
    add(
        deck_select::MEMBER_SKILL_POPUP_TITLE,
        [this] {
            notBuilt("potential skills in battle");
            openNext<EffectListMenu>();
        },
        run.battle->field.allies.find(hasListedSkills));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->resizeHeight();
    slideIn(popup);
}

void EffectListMenu::goBack() {
    openNext<PauseMenu>();
}

}  // namespace Quest
