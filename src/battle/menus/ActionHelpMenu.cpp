/*
 * Shows the special actions or skills of the current quest as a scrolling list of buttons, and the
 * picture pages behind each. A button leads from the list to its pages, the pages lead back to a
 * list of the same subject, and the list leads back to the pause menu. Each step closes one menu
 * and adds the next anew, so the subject has to be handed along. An explanation for which no
 * picture file exists shows nothing and returns by itself.
 */
#include "battle/menus/ActionHelpMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/PauseMenu.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {

using namespace rzresource::quest;

namespace {

constexpr float kHelpWidth = 270;

engine::Node* createRow(RZCommonButton* button, int touchPriority) {
    auto* const row = engine::Node::create();
    const float height = button->getContentSize().height;
    row->setContentSize({kHelpWidth, height});
    button->setPosition({kHelpWidth / 2, height / 2});
    row->addChild(packageListButtons({button}, touchPriority));
    return row;
}

// The box is created 30 high and then grows to its text, so the row takes its height afterwards.
// With the anchor in the corner the box stands 10.5 from either side: (270 - 249) / 2.
engine::Node* createText(const std::string& text) {
    constexpr float kTextWidth = 249;
    RZPopupBoxSprite* const box = RZPopupBoxSprite::create(
        text, {kTextWidth, 30}, {.background = RZPopupBoxSprite::BROWN_WHITE_TEXT});
    box->resizeHeightForLabel();
    box->setAnchorIgnored(false);
    box->setAnchorPoint({0, 0});
    box->setPosition({(kHelpWidth - kTextWidth) / 2, 0});
    auto* const row = engine::Node::create();
    row->setContentSize({kHelpWidth, box->getContentSize().height});
    row->addChild(box);
    return row;
}

}  // namespace

ActionHelpMenu::ActionHelpMenu(BattleRun& run, Subject subject) : BattleMenu(run) {
    // With title and button it just fits on the screen.
    constexpr float kMaxHeight = 350;
    const QuestData& quest = run.battle->quest;
    const bool isOfSkills = subject == Subject::Skills;
    const auto& helps = isOfSkills ? quest.skillActionHelps : quest.leaderActionHelps;
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {300, 0});
    // The popup starts with height 0 and is filled from the bottom up: button first, title last,
    // and resizeHeight() once everything is counted.
    popup->addButton(OK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    const std::string picture =
        isOfSkills ? "UI_Quest_skill_tips_01.png" : "UI_Quest_leaderskill_tips_01.png";
    const std::string text =
        isOfSkills ? MENU_SPECIAL_SKILL_DESCRIPTION : MENU_LEADER_ACTION_DESCRIPTION;
    InfoColumn column(kHelpWidth);
    column.addNode(createText("<img=" + picture + ">" + text));
    if (helps.empty()) {
        column.addNode(createText(NONE));
    }
    for (const ActionHelp& help : helps) {
        // The button keeps a copy of the help, which is handed on through openNext() until the
        // pages are made after the slide out.
        column.addNode(
            createRow(RZPopupWindow::createButton(
                          RZPopupWindow::ButtonInfo{.label = help.title,
                                                    .sizeType = RZCommonButton::BUTTON_LARGE},
                          [this, subject, help] { openNext<ActionHelpPages>(help, subject); }),
                      popup->getMenuButtonPriority()));
    }
    LTScrollView* const view = popup->buildScrollView(column.build(), kMaxHeight);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    // The view was added as a plain child, so its height is counted here by hand.
    popup->addHeight(static_cast<int>(view->getContentSize().height));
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
        // A page whose file is missing is left out: of three pages without the second, the first
        // and third are shown.
        if (UtilityForFile::isExistFile(picture)) {
            pages.push_back(picture);
        }
    }
    // With nothing to show, the return is left to tick(), after construction.
    m_isEmpty = pages.empty();
    if (!m_isEmpty) {
        auto* popup = RZHelpPopup::create({.pages = pages}, [this] { goBack(); });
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
    // Asked for once; the return still takes the usual time of a slide out.
    if (m_isEmpty && !hasAnswered()) {
        goBack();
    }
    BattleMenu::tick();
}

void ActionHelpPages::goBack() {
    openNext<ActionHelpMenu>(m_subject);
}

}  // namespace Quest
