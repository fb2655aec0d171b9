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
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::rungame;

namespace {

void ask(RZNormalScene& screen, const std::string& title, const std::vector<PopupRow>& rows,
         std::function<void()> yes) {
    Popup popup{.title = title, .rows = {16}, .buttons = {Popup::yes(std::move(yes)), Popup::no()}};
    popup.add(rows);
    screen.popups().show(popup);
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
        const auto warn = [](RZPopupWindow& window) {
            window.addScrollText(text::PAUSE_ABORT_TEXT_2, 60, FontCodes::FONT_COLOR_RED);
        };
        ask(screen, text::PAUSE_ABORT_TITEL, {warn, text::PAUSE_ABORT_TEXT_1}, answers.givenUp);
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
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(text::PAUSE_TITLE);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}

void askForNextRun(RZNormalScene& screen, bool isUnderWay) {
    using namespace rzresource::rungame_retry;
    const int rights = RunPlay::getInstance().rights;
    if (rights < 1) {
        recoverRunRights(screen, [] {});
        return;
    }
    auto* const price =
        ValueChangeRow::create(rzresource::stamina_recovery_popup::RUNGAME_STAMINA_TEXT,
                               ValueChangeRow::staminaLook(true));
    price->show(rights, rights - 1, FontCodes::FONT_COLOR_ORANGE);
    const auto start = [&screen] { startRun(screen); };
    if (isUnderWay) {
        ask(screen, PAUSE_RETRY_TITLE,
            {PopupRow::red(PAUSE_RETRY_ATTENTION_TEXT), 8, price, 8, PAUSE_RETRY_TEXT}, start);
    } else {
        ask(screen, RETRY_TITLE, {RETRY_TEXT, price}, start);
    }
}
