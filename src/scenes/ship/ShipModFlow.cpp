/*
 * Leads one modification from the menu through the server's answer, the film and the results to
 * the player's choice. Both modify() and goOn(), which takes up a kept modification, meet in
 * answered(), and from there the way is the same. m_open holds the results on offer, m_ship the
 * ship as last read from the hold, and m_isFree whether the next one costs nothing. Each way out
 * that gives control back to the dockyard does so through the ended event.
 */
#include "scenes/ship/ShipModFlow.h"

#include "framework/core/UtilityForDateTime.h"
#include "scenes/ship/ShipModPopups.h"
#include "sound/SoundManager.h"
#include "text/dockyard.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace text = rzresource::dockyard;

void ShipModFlow::showMenu(const ShipData& ship) {
    SoundManager::playTapSE();
    m_ship = ship;
    // One function serves both the menu's own button and the popup's way back, so either one ends
    // the flow.
    const auto back = m_screen.popups().closing(m_events.ended);
    // Without an answer the menu is still there.
    const auto modify = [this] {
        SoundManager::playTapSE();
        this->modify();
    };
    m_screen.popups().show(
        ShipModPopups::createMenu(
            {.ship = m_ship, .isFree = m_isFree, .modify = modify, .back = back}),
        back);
}

void ShipModFlow::goOn(const ShipModification& kept) {
    m_ship = ShipData::createHold(kept.shipId).value_or(ShipData());
    const auto request = [kept](RZHttpAgent& agent, auto done) {
        ShipModification::goOn(kept, agent, std::move(done));
    };
    // Without results the kept modification is only now being rolled, and may use up the free one.
    // With results it was rolled before, and m_isFree must stay as it is.
    const bool isRolledNow = kept.results.empty();
    askServer(&m_screen, request, [=, this](ASYNC_RESULT result, const ShipModification& answer) {
        answered(result, answer, isRolledNow);
    });
}

// The day is measured from when this object was made, not from when the menu was opened. On a new
// day nothing is sent and the game starts again from its boot scene.
void ShipModFlow::modify() {
    // With a new day one may be free again.
    if (UtilityForDateTime::isDayChanged(m_openedAt, Clock::wallSeconds())) {
        SoundManager::unbindAllWithBlock();
        m_screen.topScene(BootEntry::create(BootEntry::LAUNCH_DAY_CHANGED));
        return;
    }
    const auto request = [id = m_ship.uniqueId, isFree = m_isFree](RZHttpAgent& agent, auto done) {
        ShipModification::start(id, isFree, agent, std::move(done));
    };
    askServer(&m_screen, request, [this](ASYNC_RESULT result, const ShipModification& answer) {
        answered(result, answer, true);
    });
}

void ShipModFlow::answered(ASYNC_RESULT result, const ShipModification& modification,
                           bool isRolledNow) {
    // Stands before the test of the result, so that the dockyard is told of a change even when the
    // flow ends here.
    refreshShip();
    // Only a choice from before was left to be sent.
    if (result != ASYNC_RESULT_SUCCESS || !modification.transactionId) {
        m_events.ended();
        return;
    }
    // A modification from before, or one that was paid for, leaves the free one.
    m_isFree &= !(isRolledNow && modification.isFree);
    m_open = modification;
    m_ship = ShipData::createHold(modification.shipId).value_or(m_ship);
    // The menu is still open after modify() was called from it, but not after goOn(). The film
    // waits for the menu to close, as it is laid into the same popups.
    m_screen.popups().isOpen() ? m_screen.popups().close([this] { playFilm(); }) : playFilm();
}

void ShipModFlow::refreshShip() {
    // A ship that is no longer found in the hold leaves the last known one in place.
    m_ship = ShipData::createHold(m_ship.uniqueId).value_or(m_ship);
    m_events.changed();
}

// ---- results ------------------------------------------------------------------------------------

void ShipModFlow::playFilm() {
    // The shield lies above everything that takes touches, so nothing can be tapped until the film
    // is over.
    RZTouchStopLayer* shield = RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL);
    m_screen.popups().add(shield);
    const std::string file =
        "dockyard_ship_reinforce2_success" + std::to_string(m_open.getFilmNumber()) + ".ssd";
    RZSSPlayer* film = RZSSPlayer::create(file, 1);
    if (film) {
        film->setPosition(UtilityForKorvel::getGameWindowCenter());
        shield->addChild(film, 1);
    }
    // The callback holds a reference of its own to the shield, so the shield outlives the wait.
    // Removing it takes the film along, before the results open.
    playToEnd(film, [this, kept = engine::Ref(shield)](engine::Node*) {
        kept->removeFromParent();
        showResults();
    });
}

void ShipModFlow::showResults() {
    SoundManager::playTapSE();
    // Shared, because the popup sets it through one function and the way back reads it through
    // another. Until the results are shown, going back does nothing.
    const auto areShown = std::make_shared<bool>(false);
    const auto back = [this, areShown] {
        if (*areShown) {
            SoundManager::playTapSE();
            confirmNone(text::SHIP_MOD_DELETE_CONFIRM, m_events.ended);
        }
    };
    const auto again = [this] {
        SoundManager::playTapSE();
        // A high rank among the results calls for a warning first. Otherwise they are dropped
        // without a question, but that is still sent to the server before modify() asks for new
        // ones.
        if (m_open.hasHighRankResult()) {
            confirmNone(std::string(text::SHIP_MOD_CONTAIN_RARE) + "\n" +
                            text::SHIP_MOD_DELETE_CONFIRM.get(),
                        [this] { modify(); });
        } else {
            m_screen.popups().close(
                [this] { choose(ShipModification::CHOICE_NONE, [this] { modify(); }); });
        }
    };
    const auto choose = [this](int result) { confirm(result); };
    m_screen.popups().show(ShipModPopups::createResults(
                               {.ship = m_ship, .isFree = m_isFree, .modify = again, .back = back},
                               m_open, choose, [areShown] { *areShown = true; }),
                           back);
}

// The result is an index into m_open.results, so CHOICE_NONE can't come this way and has
// confirmNone(). After a yes the question closes first, then the results beneath it, and only then
// is the choice sent.
void ShipModFlow::confirm(int result) {
    SoundManager::playTapSE();
    const auto back = m_screen.popups().closing();
    const auto yes = m_screen.popups().closing([this, result] {
        m_screen.popups().close([this, result] { choose(result, m_events.ended); });
    });
    m_screen.popups().show(
        ShipModPopups::createChoice(m_ship, m_open.results.at(result), yes, back), back);
}

// Asks whether he really wants none of the results, which are lost then.
void ShipModFlow::confirmNone(const std::string& warning, std::function<void()> then) {
    // What follows is left to the caller: the end of the flow, or another modification.
    const auto yes = [this, then = std::move(then)] {
        m_screen.popups().close([this, then] { choose(ShipModification::CHOICE_NONE, then); });
    };
    m_screen.popups().show({.title = text::WARNING_POPUP_TITLE,
                            .isWarning = true,
                            .rows = {16, warning},
                            .buttons = {Popup::yes(yes), Popup::no()}});
}

// After a lost reply the choice is sent again before anything else happens in the dockyard.
void ShipModFlow::choose(int result, std::function<void()> then) {
    const auto request = [result](RZHttpAgent& agent, AsyncCallback done) {
        ShipModification::choose(result, agent, std::move(done));
    };
    // The next step is taken only if the choice has arrived. After a failure the flow ends
    // instead, so no new modification starts on top of an unanswered one.
    askServer(&m_screen, request, [this, then = std::move(then)](ASYNC_RESULT answer) {
        refreshShip();
        answer == ASYNC_RESULT_SUCCESS ? then() : m_events.ended();
    });
}
