/*
 * Puts a pause menu over the screen, with buttons for options, help, another run, giving up and
 * going on. The menu decides nothing about the run itself: it reports through the two functions in
 * Answers, "closed" when the player goes on and "givenUp" when he confirms the end. Popups opened
 * from here go to the popups of the screen, the same place where the menu lies, and leave the menu
 * open beneath them.
 */
#include "scenes/rungame/RunMenu.h"

#include "engine/Sprite.h"
#include "scenes/rungame/RunPopups.h"
#include "sound/SoundManager.h"
#include "text/rungame.h"
#include "ui/animation/UIAnimation.h"
#include "ui/options/OptionsPopup.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::rungame;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

}  // namespace

void RunMenu::open(RZNormalScene& screen, const Answers& answers) {
    // What it asks lies above it.
    screen.popups().add(engine::make<RunMenu>(screen, answers));
}

bool RunMenu::init(RZNormalScene& screen, const Answers& answers) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_answers = answers;
    setTouchPriority(kPriority);
    addBlackLayer();
    // Everything but the black layer hangs on this node, so the slide at the end moves the title,
    // name and buttons together while the darkness stays put.
    addChild(m_content = engine::Node::create());
    m_content->addChild(UtilityForScene::createTitleSprite(text::PAUSE_TITLE));
    addName();
    addButtons();
    UIAnimation::slidIn(m_content);
    return true;
}

void RunMenu::addName() {
    constexpr engine::Size kName{200, 50};
    RZSlideText* const name =
        RZSlideText::create(text::PAUSE_LABEL, {.width = static_cast<int>(kName.width),
                                                .height = static_cast<int>(kName.height),
                                                .pattern = FontCodes::FONT_PATTERN_16_B});
    name->startInnerScheduler();
    UtilityForKorvel::addChildAt(m_content, name, {160, 270 + kName.height / 2});
}

void RunMenu::addButtons() {
    struct Entry {
        const rzresource::StringResource& label;
        engine::Point place;  // of the lower edge
        // Says which point of the lower edge "place" means: 0 the left end, 1 the right end, 0.5
        // the middle. Pairs at 155 and 165 thus keep a gap of 10 whatever the width of their
        // buttons.
        float anchor;
        std::function<void()> action;
    };
    const Entry entries[] = {
        {text::PAUSE_MENU_OPTION, {155, 220}, 1, [this] { showOptions(*m_screen, {}); }},
        {text::PAUSE_MENU_HELP, {165, 220}, 0, [this] { showRunHelp(*m_screen); }},
        {text::PAUSE_MENU_RETRY, {155, 170}, 1, [this] { askForNextRun(*m_screen, true); }},
        {text::PAUSE_MENU_ABORT, {165, 170}, 0, [this] { askToGiveUp(); }},
        {text::PAUSE_MENU_RETURN, {160, 120}, 0.5f, [this] { close(); }}};
    for (const Entry& entry : entries) {
        RZCommonButton* const button = RZCommonButton::createLargeButton(entry.label);
        // Position is given for the middle of the button. With a size of 140 by 40, anchor 1 and
        // place {155, 220}, it becomes {85, 240}, and the right edge ends at 155.
        const engine::Size size = button->getContentSize();
        // The button bounces about its middle.
        button->setPosition(entry.place +
                            engine::Point{(0.5f - entry.anchor) * size.width, size.height / 2});
        // The action is copied, because the entries are gone by the time the button is pressed.
        button->setCallback([action = entry.action] {
            SoundManager::playTapSE();
            action();
        });
        m_content->addChild(UtilityForLayout::packageCommonButton(button, kPriority));
    }
}

void RunMenu::askToGiveUp() {
    constexpr int kMargin = RZPopupWindow::MARGIN;
    m_screen->popups().show(
        {.title = text::PAUSE_ABORT_TITEL,
         .rows = {kMargin,
                  PopupRow::scrolled(std::string("<col=3>") + text::PAUSE_ABORT_TEXT_2.get(), 60),
                  text::PAUSE_ABORT_TEXT_1},
         .buttons = {Popup::yes(m_answers.givenUp), Popup::no()}});
}

void RunMenu::keyBackClicked() {
    // Marks the press of the key as dealt with; it then does the same as the button for going on.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    SoundManager::playTapSE();
    close();
}

void RunMenu::close() {
    // Copied first, since removing the menu from its parent may destroy it together with
    // m_answers. Nothing after the removal may touch a member.
    const std::function<void()> next = m_answers.closed;
    removeFromParent();
    next();
}
