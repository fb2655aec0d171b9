#include "scenes/rungame/RunPopups.h"

#include "data/rungame/RunPlay.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/rungame/RunScene.h"
#include "scenes/rungame/RunView.h"
#include "text/rungame.h"
#include "text/rungame_retry.h"
#include "text/rungame_top.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/options/OptionsPopup.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"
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

// Lines from the top.
void ask(RZNormalScene& screen, const std::string& title, const std::string& warning,
         const std::string& question, const std::function<void()>& yes) {
    const auto no = screen.popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(screen.popups().closing(yes), no);
    for (const std::string& line : {question, warning}) {
        if (!line.empty()) {
            popup->addHeight(RZPopupWindow::MARGIN);
            popup->addTextArea(line);
        }
    }
    show(screen, popup, title, no);
}

}  // namespace

void loadRunResources(RZNormalScene& screen, HeldResources& resources,
                      const FastDelegate0& done) {
    const int64_t event = RunPlay::getInstance().eventId;
    for (const std::string& land :
         RunCourse::load(event, [](int) { return true; }).backgrounds) {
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
            screen.topScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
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
        ask(screen, text::PAUSE_ABORT_TITEL, text::PAUSE_ABORT_TEXT_2, text::PAUSE_ABORT_TEXT_1,
            answers.givenUp);
    };
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addButton(text::PAUSE_MENU_RETURN, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTwoButton(
        text::PAUSE_MENU_RETRY, [&screen] { askForNextRun(screen, true); },
        text::PAUSE_MENU_ABORT, giveUp);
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
    const std::string change = std::to_string(rights) + " → " + std::to_string(rights - 1);
    const auto go = [&screen] { startRun(screen); };
    if (isUnderWay) {
        ask(screen, PAUSE_RETRY_TITLE, PAUSE_RETRY_ATTENTION_TEXT,
            PAUSE_RETRY_TEXT.get() + std::string("\n") + change, go);
    } else {
        ask(screen, RETRY_TITLE, "", RETRY_TEXT.get() + std::string("\n") + change, go);
    }
}
