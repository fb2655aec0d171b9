/*
 * Plays two films in a row, a beginning and a main one, and calls Events::reached once when the
 * main one gets to its tag or its end. The beginning starts on entering the screen and hands over
 * to playMain, either at its end or when the player skips. The skip button is then hidden by
 * whichever comes first: the tap, the frame it would jump to, or the report.
 */
#include "scenes/ship/ShipRaiseFilm.h"

#include <utility>

#include "db/models/user/TutorialModel.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

ShipRaiseFilm* ShipRaiseFilm::create(int shipId, Events events) {
    return engine::make<ShipRaiseFilm>(shipId, std::move(events));
}

bool ShipRaiseFilm::init(int shipId, Events events) {
    constexpr engine::Point kSkipPlace{280, 450};
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_shipId = shipId;
    m_events = std::move(events);
    setTouchPriority(TouchPriority::POPUP);
    RZMenuItemSprite* skip = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("reinforce_result_skip_button.png"));
    skip->setPosition(kSkipPlace);
    skip->setCallback([this] { this->skip(); });
    // The priority is one off the layer's own, so that the button gets its taps although the layer
    // stops touches.
    m_skip = UtilityForLayout::packageCommonButton(skip, TouchPriority::POPUP - 1);
    // Until the ship tutorial is over the film can't be skipped. Nothing shows the button later.
    m_skip->setVisible(TutorialModel::getRow().isShipTutorialEnd);
    addChild(m_skip, 2);
    scheduleUpdate();
    return true;
}

void ShipRaiseFilm::onEnter() {
    RZTouchStopLayer::onEnter();
    // A node can enter more than once; the film must not start again.
    if (!m_beginning && !m_main) {
        m_beginning = play("dockyard_ship_reinforce_beginning_anim.ssd");
        playToEnd(m_beginning, [this](engine::Node*) { playMain(); });
    }
}

// With this ship in place of the one that was filmed.
RZSSPlayer* ShipRaiseFilm::play(const char* file) {
    RZSSPlayer* film = RZSSPlayer::create(
        file, 1,
        {{"ship_dummy_c.png",
          UtilityForShip::getShipFilename(m_shipId, UtilityForShip::PICTURE_ENTIRE)}});
    if (film) {
        addChild(film, 1);
    }
    return film;
}

void ShipRaiseFilm::playMain() {
    // The pointer is cleared with the removal, so that skip doesn't start the main film a second
    // time.
    if (RZSSPlayer* const beginning = std::exchange(m_beginning, nullptr)) {
        beginning->removeFromParent();
    }
    m_main = play("dockyard_ship_reinforce_success_anim.ssd");
    if (m_main) {
        m_main->setCallbackWithTag("start_ui_anim", [this](engine::Node*) { reach(); });
        m_skipFrame = m_main->getFrameNoOfTag("se,se_movie_ship_success");
    }
    // The end stands in for a missing tag or film. Usually both calls come, and reach lets only
    // the first through.
    playToEnd(m_main, [this](engine::Node*) { reach(); });
}

void ShipRaiseFilm::skip() {
    SoundManager::playTapSE();
    m_skip->setVisible(false);
    if (m_beginning) {
        playMain();
    }
    if (m_main && m_skipFrame > 0) {
        // One frame before the tag, so that the tag itself is still played: for a tag at 120 it
        // goes to 119.
        m_main->setSkipFrame(m_skipFrame - 1);
        m_main->touchEnded();
    }
}

void ShipRaiseFilm::update(float) {
    if (m_main && m_main->getCurrentFrame() >= m_skipFrame) {
        m_skip->setVisible(false);
    }
}

void ShipRaiseFilm::reach() {
    if (!std::exchange(m_isReached, true)) {
        m_skip->setVisible(false);
        m_events.reached();
    }
}
