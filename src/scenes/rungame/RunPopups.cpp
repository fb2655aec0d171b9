/*
 * Holds the steps shared by the entrance and the run: loading resources, help, recovering rights
 * and starting a run. Each works on the screen it is given and keeps no state of its own; event
 * and rights come from the shared RunPlay. askForNextRun() leads to recoverRunRights() or, once
 * confirmed, to startRun(), which asks the server and then changes the scene according to the
 * answer.
 */
#include "scenes/rungame/RunPopups.h"

#include "data/rungame/RunPlay.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/rungame/RunScene.h"
#include "scenes/rungame/RunView.h"
#include "text/rungame_retry.h"
#include "text/rungame_top.h"
#include "text/stamina_recovery_popup.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"
#include "ui/stamina/ValueChangeRow.h"

namespace {

constexpr int kMargin = RZPopupWindow::MARGIN;

}  // namespace

void loadRunResources(RZNormalScene& screen, HeldResources& resources, const FastDelegate0& done) {
    const int64_t event = RunPlay::getInstance().eventId;
    // The filter accepts everything, so the backgrounds of the whole course are gathered, not just
    // those of one part.
    const auto lands = RunCourse::load(event, [](int) { return true; }).backgrounds;
    std::vector<int64_t> ids = MstRunGameEventModel::getNeedCharacterIds(event);
    ids.push_back(RunView::RUNNER);
    // This runs after the function has returned, so lists and "done" are captured by value. Only
    // "resources" is a reference: its owner has to live until the loading is through.
    const auto hold = [&resources, lands, ids, done] {
        for (const std::string& land : lands) {
            resources.addQuestMap(land);
        }
        for (const int64_t id : ids) {
            resources.add(RESOURCE_CHARACTERS, id);
        }
        resources.load(done);
    };
    screen.addLayerAboveAllFront(ResourceUpdateLayer::create(
        RESOURCE_QUEST, ids, hold, {.questMapPrefixes = {lands.begin(), lands.end()}}));
}

void showRunHelp(RZNormalScene& screen) {
    // The same category that RunGameScene::explain() uses; there only the last text is shown, here
    // the player gets them all.
    constexpr int kCategory = 9;
    if (auto* const help = UtilityForHelp::MultipleHelpPopupLayer::create(
            kCategory, rzresource::rungame_top::HELP_TITLE, ScreenPopups::BUTTON_PRIORITY, [] {},
            {.size = {320, 400}})) {
        screen.popups().add(help);
    }
}

void recoverRunRights(RZNormalScene& screen, const std::function<void()>& recovered) {
    // After a cancelled recovery the way decides: Anew opens a new entrance, Home goes home, and
    // with any other the player stays where he is.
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
            // A new entrance asks RunPlay about a lost run when it greets the player, so the run
            // is forgotten before that scene is made.
            RunPlay::getInstance().forgetRun();
            screen.topScene(way == RunPlay::Way::Anew
                                ? new RunGameScene
                                : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
        });
}

void askForNextRun(RZNormalScene& screen, bool isUnderWay) {
    using namespace rzresource::rungame_retry;
    const int rights = RunPlay::getInstance().rights;
    if (rights < 1) {
        // There is no button to redraw here, hence the empty function. The question about another
        // run isn't asked after the recovery; the player has to choose it again.
        recoverRunRights(screen, [] {});
        return;
    }
    auto* const price =
        ValueChangeRow::create(rzresource::stamina_recovery_popup::RUNGAME_STAMINA_TEXT,
                               ValueChangeRow::staminaLook(true));
    // With 3 rights the row goes from 3 to 2. The check above ensures that the second number isn't
    // negative.
    price->show(rights, rights - 1, FontCodes::FONT_COLOR_ORANGE);
    Popup popup{.title = isUnderWay ? PAUSE_RETRY_TITLE : RETRY_TITLE,
                .rows = {kMargin},
                .buttons = {Popup::yes([&screen] { startRun(screen); }), Popup::no()}};
    // A run under way would be lost, so the red warning comes first and the price stands between
    // it and the question.
    if (isUnderWay) {
        popup.add({PopupRow::red(PAUSE_RETRY_ATTENTION_TEXT), kMargin / 2, price, kMargin / 2,
                   PAUSE_RETRY_TEXT});
    } else {
        popup.add({RETRY_TEXT, price});
    }
    screen.popups().show(popup);
}
