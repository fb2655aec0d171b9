/*
 * Puts up a popup for the start of a voyage, sends the request when it first enters the scene, and
 * waits for the answer. Success changes the words in the popup and lets a tap or the back key
 * close the layer; a failure closes it at once. Both ways end in finish, which hands the result to
 * the caller.
 */
#include "scenes/boardgame/BoardExpeditionStart.h"

#include "data/boardgame/BoardExpedition.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"

using namespace rzlayout::mapgame_areaselect;

bool BoardExpeditionStart::init(Done done) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_done = std::move(done);
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    m_popup = RZLoadingPopup::createForAutoVoyageStart();
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_popup, 1);
    say(START_AUTO_VOYAGE_CONNECTING);
    return true;
}

void BoardExpeditionStart::say(const rzlayout::Layout& film) {
    if (m_words) {
        m_words->removeFromParent();
    }
    m_words = RZSSPlayer::create(film.getFilename(), 0);
    if (m_words) {
        m_words->setPosition(film.getPoint());
        m_popup->addChild(m_words);
    }
}

void BoardExpeditionStart::onEnter() {
    RZTouchStopLayer::onEnter();
    // A layer may be entered again after it has been taken out of the scene; the request must go
    // out once.
    if (std::exchange(m_hasAsked, true)) {
        return;
    }
    const auto start = [](RZHttpAgent& agent, AsyncCallback done) {
        BoardExpedition::getInstance().start(agent, std::move(done));
    };
    const auto answered = [this](ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            finish(result);
            return;
        }
        m_haveLeft = true;
        say(START_AUTO_VOYAGE_TOUCH_IT);
    };
    askServer(this, start, answered, Waiting::Unseen);
}

void BoardExpeditionStart::ccTouchEnded(engine::Touch*) {
    if (m_haveLeft) {
        finish(ASYNC_RESULT_SUCCESS);
    }
}

void BoardExpeditionStart::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    ccTouchEnded(nullptr);
}

// Callable more than once: m_done is emptied before the call, so a second tap reports nothing. It
// is moved into a local because removeFromParent may destroy this layer, and no member may be
// touched after that.
void BoardExpeditionStart::finish(ASYNC_RESULT result) {
    if (const Done done = std::exchange(m_done, nullptr)) {
        removeFromParent();
        done(result);
    }
}
