/*
 * Runs the planned power-ups through the shared manager and ends with a popup that compares each
 * character before and after. After every step the manager calls stepDone, which shows the gifts
 * and then starts the next step itself, so the chain goes on only when the player has seen them.
 * When the chain is over, ended decides between the results, the news and the title. An overlay
 * keeps touches off during each step and is lifted for whatever the player has to answer.
 */
#include "scenes/growth/AutoReinforceResultScene.h"

#include "data/character/CharacterDataFactory.h"
#include "scenes/growth/AutoReinforceQuestions.h"
#include "scenes/growth/AutoReinforceScene.h"
#include "scenes/growth/GrownBoard.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "sound/SoundManager.h"
#include "text/auto_reinforce.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/LoadingShip.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"

using Manager = AutoReinforceManager;
namespace text = rzresource::auto_reinforce;

void AutoReinforceResultScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(text::RESULT_SCENE_TITLE, true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    AutoReinforceQuestions::addHelpButton(*this);
    startFade();
    // An interrupted run starts nothing new: once the characters are there, the manager restores
    // its backup, and the results are read from that.
    if (m_isInterrupted) {
        CharacterWaitLayer::cover(*this, [this] {
            Manager::getInstance().restoreAutoReinforceBackup();
            showResults();
        });
    } else {
        run();
    }
}

void AutoReinforceResultScene::run() {
    // The ship sails on while gifts are shown.
    m_ship = createLoadingShip();
    // There may be no ship; the run goes on without one, and ended checks for it as well.
    if (m_ship) {
        UtilityForKorvel::addChildAt(getBaseLayer(), m_ship,
                                     UtilityForKorvel::getGameWindowCenter());
    }
    putOverlayOn();
    // Starts the first step only. Both callbacks are tied to the life of this scene, as an answer
    // may come in after it is gone.
    Manager::getInstance().startAllAutoReinforce(
        RZCommunicationLayer::agent(), whileAlive(this, [this](Result) { stepDone(); }),
        whileAlive(this, [this](Result result) { ended(result); }));
}

void AutoReinforceResultScene::putOverlayOn() {
    m_overlay = RZCommunicationLayer::overwrapLayer(this);
    m_overlay->setTouchPriority(TouchPriority::ABOVE_ALL);
}

void AutoReinforceResultScene::takeOverlayOff() {
    // The pointer is weak, so an overlay that has gone in the meantime gives null and is passed
    // over.
    if (RZCommunicationLayer* const overlay = m_overlay.get()) {
        overlay->takeOff();
    }
}

// Shows the gifts of a power-up; then the next one begins.
void AutoReinforceResultScene::stepDone() {
    // Without a current context an empty set of gifts is passed on, so the callback that starts
    // the next step is still handed over.
    const auto context = Manager::getInstance().getCurrentReinforceContext();
    takeOverlayOff();
    GiftsLayer::show(*this, context ? context->bonuses : GiftsLayer::Gifts(), [this] {
        putOverlayOn();
        Manager::getInstance().startNextReinforce(RZCommunicationLayer::agent());
    });
}

void AutoReinforceResultScene::ended(Result result) {
    takeOverlayOff();
    if (m_ship) {
        // The pointer is cleared along with the removal, because run may be called once more after
        // the news and then makes a new ship.
        std::exchange(m_ship, nullptr)->removeFromParent();
    }
    if (result == Result::Success) {
        showResults();
        return;
    }
    // The news are opened only for the result that asks for them; having been read, they lead back
    // to run. Any other failure, or news that can't be shown, ends at the title.
    if (result != Result::ImportantNews || !readNewsFirst(*this, ASYNC_RESULT_IMPORTANT_NEWS,
                                                          {this, &AutoReinforceResultScene::run})) {
        goToTitle();
    }
}

void AutoReinforceResultScene::backButtonPressed() {
    // Only the popup with the results leads out.
}

void AutoReinforceResultScene::showResults() {
    constexpr float kWidth = 282;
    constexpr float kHeight = 260;
    // Takes a function that creates the scene, not the scene itself, so that only the one chosen
    // is ever made. The backup is cleared on this way out and not earlier, so that it is still
    // there while the results are on the screen.
    const auto leaveFor = [this](auto create) {
        return [this, create] {
            Manager::clearAutoReinforceBackup();
            replaceScene(create());
        };
    };
    const auto close = leaveFor([]() -> RZSceneBase* { return new ReinforceBaseSelectScene(); });
    const auto again = leaveFor(
        []() -> RZSceneBase* { return new AutoReinforceScene(AutoReinforceScene::List::Plan); });
    InfoColumn column(kWidth);
    std::vector<GrownBoard*> boards;
    for (const auto& context : Manager::getInstance().getAllReinforceContext()) {
        // The selection still holds the character as it was before; its present state is fetched
        // by the same id. If either is missing, the character gets no board.
        const auto& before = context->selection.getBaseCharacter();
        const std::shared_ptr<const CharacterDataDetail> after =
            before ? CharacterDataFactory::createHoldCharacter(before->userCharacterId) : nullptr;
        if (after) {
            GrownBoard* const board = GrownBoard::create(before, after);
            column.addNode(board, 4);
            boards.push_back(board);
        }
    }
    popups().show(
        {.title = text::RESULT_POPUP_TITLE,
         .rows = {8, PopupRow::scrolled(column.build(), kHeight)},
         .width = 300,
         .buttons = {{text::RESULT_POPUP_BUTTON_CONTINUE, again},
                     {.label = text::RESULT_POPUP_BUTTON_CLOSE, .then = close, .isBack = true}}});
    // Done after show, when the boards are part of the popup. The index lets them slide in one
    // after the other.
    for (size_t i = 0; i < boards.size(); ++i) {
        UIAnimation::slidingInOrder(boards[i], static_cast<int>(i));
    }
}
