#include "scenes/rungame/RunPopups.h"

#include "data/rungame/RunPlay.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/rungame/RunScene.h"
#include "scenes/rungame/RunView.h"
#include "text/rungame.h"
#include "text/rungame_retry.h"
#include "text/rungame_top.h"
#include "text/stamina_recovery_popup.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/options/OptionsPopup.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::rungame;

namespace {

void show(RZNormalScene& screen, RZPopupWindow* popup, const std::string& title,
          const std::function<void()>& back) {
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(title);
    popup->resizeHeight();
    screen.popups().show(popup, back);
}

// "addRows" fills the room between buttons and title.
void ask(RZNormalScene& screen, const std::string& title,
         const std::function<void(RZPopupWindow& popup)>& addRows,
         const std::function<void()>& yes) {
    const auto no = screen.popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(screen.popups().closing(yes), no);
    popup->addHeight(RZPopupWindow::MARGIN);
    addRows(*popup);
    show(screen, popup, title, no);
}

}  // namespace

void loadRunResources(RZNormalScene& screen, HeldResources& resources, const FastDelegate0& done) {
    const int64_t event = RunPlay::getInstance().eventId;
    for (const std::string& land : RunCourse::load(event, [](int) { return true; }).backgrounds) {
        resources.addQuestMap(land);
    }
    std::vector<int64_t> ids = MstRunGameEventModel::getNeedCharacterIds(event);
    ids.push_back(RunView::RUNNER);
    loadResources(&screen, resources, RESOURCE_CHARACTERS, ids, done);
}

void showRunHelp(RZNormalScene& screen) {
    constexpr int kCategory = 9;
    if (auto* const help = UtilityForHelp::MultipleHelpPopupLayer::create(
            kCategory, rzresource::rungame_top::HELP_TITLE, ScreenPopups::BUTTON_PRIORITY, [] {},
            {.size = {320, 400}})) {
        screen.popups().add(help);
    }
}

void recoverRunRights(RZNormalScene& screen, const std::function<void()>& recovered) {
    const auto end = [&screen] {
        if (RunPlay::getInstance().getWay() == RunPlay::Way::Anew) {
            screen.topScene(new RunGameScene);
        } else if (RunPlay::getInstance().getWay() == RunPlay::Way::Home) {
            screen.goHome();
        }
    };
    screen.popups().add(StaminaRecoveryPopupLayer::create(
        StaminaRecoveryPlan::forRun(), {.recovered = recovered, .cancelled = end}));
}

void startRun(RZNormalScene& screen) {
    askServer(
        &screen,
        [](RZHttpAgent& agent, RunPlay::Decided done) {
            RunPlay::getInstance().begin(agent, std::move(done));
        },
        [&screen](RunPlay::Way way) {
            if (way == RunPlay::Way::On) {
                screen.topScene(new RunScene);
                return;
            }
            RunPlay::getInstance().forgetRun();
            screen.topScene(way == RunPlay::Way::Anew
                                ? new RunGameScene
                                : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
        });
}

void showRunMenu(RZNormalScene& screen, const RunMenu& answers) {
    const auto close = screen.popups().closing(answers.closed);
    const auto giveUp = [&screen, answers] {
        const auto addRows = [](RZPopupWindow& popup) {
            popup.addLabel(text::PAUSE_ABORT_TEXT_1);
            popup.addHeight(RZPopupWindow::MARGIN);
            popup.addScrollText(text::PAUSE_ABORT_TEXT_2, 60, FontCodes::FONT_COLOR_RED);
        };
        ask(screen, text::PAUSE_ABORT_TITEL, addRows, answers.givenUp);
    };
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addButton(text::PAUSE_MENU_RETURN, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTwoButton(
        text::PAUSE_MENU_RETRY, [&screen] { askForNextRun(screen, true); }, text::PAUSE_MENU_ABORT,
        giveUp);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTwoButton(
        text::PAUSE_MENU_OPTION, [&screen] { showOptions(screen, {}); }, text::PAUSE_MENU_HELP,
        [&screen] { showRunHelp(screen); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::PAUSE_LABEL);
    show(screen, popup, text::PAUSE_TITLE, close);
}

void askForNextRun(RZNormalScene& screen, bool isUnderWay) {
    using namespace rzresource::rungame_retry;
    const int rights = RunPlay::getInstance().rights;
    if (rights < 1) {
        recoverRunRights(screen, [] {});
        return;
    }
    const auto addRows = [rights, isUnderWay](RZPopupWindow& popup) {
        auto* const price =
            ValueChangeRow::create(rzresource::stamina_recovery_popup::RUNGAME_STAMINA_TEXT,
                                   ValueChangeRow::staminaLook(true));
        price->show(rights, rights - 1, FontCodes::FONT_COLOR_ORANGE);
        if (isUnderWay) {
            popup.addLabel(PAUSE_RETRY_TEXT);
            popup.addHeight(RZPopupWindow::MARGIN / 2);
            popup.addItem(price);
            popup.addHeight(RZPopupWindow::MARGIN / 2);
            popup.addTextArea(PAUSE_RETRY_ATTENTION_TEXT, FontCodes::FONT_COLOR_RED);
        } else {
            popup.addItem(price);
            popup.addHeight(RZPopupWindow::MARGIN);
            popup.addLabel(RETRY_TEXT);
        }
    };
    ask(screen, isUnderWay ? PAUSE_RETRY_TITLE : RETRY_TITLE, addRows,
        [&screen] { startRun(screen); });
}
