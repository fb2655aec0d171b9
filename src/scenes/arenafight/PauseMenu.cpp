#include "scenes/arenafight/PauseMenu.h"

#include "arenafight/data/FightDescription.h"
#include "arenafight/data/FightFacts.h"
#include "framework/core/TextFormat.h"
#include "text/zurovez_eraro_battle_menu.h"
#include "ui/options/OptionsPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::zurovez_eraro_battle_menu;

namespace arenafight {
namespace {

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

RZPopupWindow* createPopup() {
    constexpr engine::Size kSize{303, 0};
    return RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, kSize);
}

void show(RZNormalScene& screen, RZPopupWindow* popup, const std::string& title,
          const std::function<void()>& back) {
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(title);
    popup->resizeHeight();
    screen.popups().show(popup, back);
}

void showRule(RZNormalScene& screen, const std::string& rule) {
    const auto close = screen.popups().closing();
    RZPopupWindow* const popup = createPopup();
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(rule);
    show(screen, popup, text::MENU_RULE_POPUP_TITLE, close);
}

void askToRetire(RZNormalScene& screen, const std::function<void()>& retire) {
    const auto no = screen.popups().closing();
    RZPopupWindow* const popup = createPopup();
    popup->addYesNoButton(screen.popups().closing(retire), no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::MENU_RETIRE_POPUP_ASK);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::MENU_RETIRE_POPUP_MESSAGE);
    show(screen, popup, text::MENU_RETIRE_POPUP_TITLE, no);
}

void ask(RZNormalScene& screen, GameMode game, const std::function<void()>& yes,
         const std::function<void()>& no) {
    RZPopupWindow* const popup = createPopup();
    popup->addYesNoButton(yes, no);
    if (game != GameMode::ArenaEvent) {
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addTextArea(text::MENU_SKIP_BODY2);
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addTextArea(text::MENU_SKIP_BODY1);
    }
    show(screen, popup, text::MENU_SKIP_TITLE, no);
}

// Who doesn't want to after all is in the menu again.
void askFromMenu(RZNormalScene& screen, GameMode game, const std::function<void()>& skip) {
    ask(screen, game, screen.popups().closing([&screen, skip] { screen.popups().close(skip); }),
        screen.popups().closing());
}

std::function<void()> skipping(const PauseMenu::Answers& answers) {
    return [answers] {
        answers.skip();
        answers.closed();
    };
}

}  // namespace

void PauseMenu::askToSkip(RZNormalScene& screen, GameMode game, Answers answers) {
    ask(screen, game, screen.popups().closing(skipping(answers)),
        screen.popups().closing(answers.closed));
}

void PauseMenu::show(RZNormalScene& screen, const FightDescription& fight, GameMode game,
                     Answers answers) {
    const auto close = screen.popups().closing(answers.closed);
    RZPopupWindow* const popup = createPopup();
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
    popup->setPlainText(true);
    popup->addTextArea(formatText(text::MENU_NAME_VS.get(), fight.teams.other.nickname));
    popup->setPlainText(false);
    popup->addTextArea(phaseOf(fight, game));
    arenafight::show(screen, popup, text::MENU, close);
}

}  // namespace arenafight
