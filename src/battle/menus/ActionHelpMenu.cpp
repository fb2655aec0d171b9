#include "battle/menus/ActionHelpMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/PauseMenu.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {

using namespace rzresource::quest;

ActionHelpMenu::ActionHelpMenu(BattleRun& run, Subject subject) : BattleMenu(run) {
    constexpr float kMaxHeight = 220;
    const QuestData& quest = run.battle->quest;
    const bool isOfSkills = subject == Subject::Skills;
    const auto& helps = isOfSkills ? quest.skillActionHelps : quest.leaderActionHelps;
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {300, 0});
    popup->addButton(OK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    for (auto help = helps.rbegin(); help != helps.rend(); ++help) {
        popup->addButton(RZPopupWindow::createButton(
            RZPopupWindow::ButtonInfo{.label = help->title,
                                      .sizeType = RZCommonButton::BUTTON_LARGE},
            [this, subject, help = *help] { openNext<ActionHelpPages>(help, subject); }));
        popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    const std::string picture =
        isOfSkills ? "UI_Quest_skill_tips_01.png" : "UI_Quest_leaderskill_tips_01.png";
    const std::string text =
        isOfSkills ? MENU_SPECIAL_SKILL_DESCRIPTION : MENU_LEADER_ACTION_DESCRIPTION;
    popup->addScrollText("<img=" + picture + ">" + text, kMaxHeight);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addTitle(isOfSkills ? MENU_SPECIAL_SKILL_TITLE : MENU_LEADER_ACTION_TITLE);
    popup->resizeHeight();
    slideIn(popup);
}

void ActionHelpMenu::goBack() {
    openNext<PauseMenu>();
}

ActionHelpPages::ActionHelpPages(BattleRun& run, const ActionHelp& help,
                                 ActionHelpMenu::Subject subject)
    : BattleMenu(run), m_subject(subject) {
    std::vector<std::string> pages;
    for (int page = 1; page <= help.descriptionImageNum; ++page) {
        const std::string picture = pictureOf(help.id, page, subject);
        if (!UtilityForFile::isExistFile(picture)) {
            break;
        }
        pages.push_back(picture);
    }
    m_isEmpty = pages.empty();
    if (!m_isEmpty) {
        auto* popup =
            RZHelpPopup::create({.pages = pages, .isOkLocked = false}, [this] { goBack(); });
        popup->setPosition(UtilityForKorvel::getGameWindowCenter());
        slideIn(popup);
    }
}

std::string ActionHelpPages::pictureOf(int id, int page, ActionHelpMenu::Subject subject) {
    const std::string kind =
        subject == ActionHelpMenu::Subject::Skills ? "skill_help" : "leaderaction_help";
    return formatText("%s_%d_%02d.png", kind.c_str(), id, page);
}

void ActionHelpPages::tick() {
    if (m_isEmpty && !hasAnswered()) {
        goBack();
    }
    BattleMenu::tick();
}

void ActionHelpPages::goBack() {
    openNext<ActionHelpMenu>(m_subject);
}

}  // namespace Quest
