/*
 * Builds the menu of a paused fight and the questions that it leads to. What an answer means lies
 * in the callbacks of the opener, which the buttons copy because they are pressed long after
 * show() has returned. The screen is only held by reference and so has to outlive its popups.
 */
#include "scenes/arenafight/PauseMenu.h"

#include "arenafight/data/FightDescription.h"
#include "arenafight/data/FightFacts.h"
#include "framework/core/TextFormat.h"
#include "text/zurovez_eraro_battle_menu.h"
#include "ui/options/OptionsPopup.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::zurovez_eraro_battle_menu;

namespace arenafight {
namespace {

// The game mode decides first, and the stage number counts only in a rival fight of the remaining
// modes. There number 3 gives the third name, from index 2, while 0 or 6 falls back to the name
// for a single fight.
std::string phaseOf(const FightDescription& fight, GameMode game) {
    static const rzresource::StringResource* const stages[]{
        &text::MENU_NAME_STAGE_1, &text::MENU_NAME_STAGE_2, &text::MENU_NAME_STAGE_3,
        &text::MENU_NAME_STAGE_4, &text::MENU_NAME_STAGE_5};
    const int number = fight.stage.number;
    return game == GameMode::ArenaEvent   ? text::MENU_NAME_STAGE_ASSAULT_RUMBLE.get()
           : game == GameMode::GrandParty ? text::MENU_NAME_STAGE_GRAND_PARTY.get()
           : fight.battleType == FightType::Rival && number >= 1 && number <= std::ssize(stages)
               ? stages[number - 1]->get()
               : text::MENU_NAME_STAGE_SINGLE.get();
}

constexpr float kWidth = 303;

void showRule(RZNormalScene& screen, const std::string& rule) {
    screen.popups().show({.title = text::MENU_RULE_POPUP_TITLE,
                          .rows = {16, rule},
                          .width = kWidth,
                          .buttons = {Popup::ok()}});
}

// Yes calls retire alone, unlike skipping(), which calls closed as well.
void askToRetire(RZNormalScene& screen, const std::function<void()>& retire) {
    screen.popups().show(
        {.title = text::MENU_RETIRE_POPUP_TITLE,
         .rows = {16, text::MENU_RETIRE_POPUP_MESSAGE, text::MENU_RETIRE_POPUP_ASK},
         .width = kWidth,
         .buttons = {Popup::yes(retire), Popup::no()}});
}

// Either callback may do more than answer the question, and "no" may be empty when nothing is to
// happen. An arena event gets the bare question without the two explaining lines.
void ask(RZNormalScene& screen, GameMode game, std::function<void()> yes,
         std::function<void()> no) {
    Popup popup{.title = text::MENU_SKIP_TITLE,
                .rows = {16},
                .width = kWidth,
                .buttons = {Popup::yes(std::move(yes)), Popup::no(std::move(no))}};
    if (game != GameMode::ArenaEvent) {
        popup.add({text::MENU_SKIP_BODY1, text::MENU_SKIP_BODY2});
    }
    screen.popups().show(popup);
}

// Who doesn't want to after all is in the menu again.
void askFromMenu(RZNormalScene& screen, GameMode game, const std::function<void()>& skip) {
    // The menu still lies under the question, so skip is handed to close() instead of being called
    // by the button itself. The empty "no" leaves the menu as it was.
    ask(screen, game, [&screen, skip] { screen.popups().close(skip); }, {});
}

// Calls skip before closed, so the opener knows of the skipping when it hears that the menu is
// gone. Both have to be set, as calling an empty std::function throws.
std::function<void()> skipping(const PauseMenu::Answers& answers) {
    return [answers] {
        answers.skip();
        answers.closed();
    };
}

}  // namespace

void PauseMenu::askToSkip(RZNormalScene& screen, GameMode game, Answers answers) {
    // Without a menu beneath, "no" has to report closed itself; after "yes", skipping() does so.
    ask(screen, game, skipping(answers), answers.closed);
}

void PauseMenu::show(RZNormalScene& screen, const FightDescription& fight, GameMode game,
                     Answers answers) {
    // The cancel button and the popup as a whole share this one way of closing, so that the opener
    // hears of it either way.
    const auto close = screen.popups().closing(answers.closed);
    RZPopupWindow* const popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {kWidth, 0});
    // The parts are added from the bottom up, from the cancel button to the title; a new entry has
    // to be put in by that order.
    popup->addButton(text::MENU_BUTTON_TITLE_CANCEL, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    // Only matches that go on by themselves can be skipped; others can be given up.
    if (game == GameMode::Ordinary) {
        popup->addButton(text::MENU_BUTTON_TITLE_RETIRE,
                         [&screen, answers] { askToRetire(screen, answers.retire); });
    } else {
        popup->addButton(text::MENU_SKIP, [&screen, game, answers] {
            askFromMenu(screen, game, skipping(answers));
        });
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTwoButton(
        text::MENU_BUTTON_TITLE_RULE,
        [&screen, rule = fight.stage.ruleText] { showRule(screen, rule); },
        text::MENU_BUTTON_TITLE_OPTION,
        [&screen, answers] {
            showOptions(screen, {OptionSwitch::SkillGauges, OptionSwitch::ActionOrder},
                        answers.optionsChanged);
        });
    popup->addHeight(RZPopupWindow::MARGIN);
    // Plain only for the line with the nickname, which is not a text of the game itself; it has to
    // be switched back before the phase is added.
    popup->setPlainText(true);
    popup->addTextArea(formatText(text::MENU_NAME_VS.get(), fight.teams.other.nickname));
    popup->setPlainText(false);
    popup->addTextArea(phaseOf(fight, game));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(text::MENU);
    // Comes after the last part, since the popup was made with a height of 0.
    popup->resizeHeight();
    screen.popups().show(popup, close);
}

}  // namespace arenafight
