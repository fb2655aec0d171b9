/*
 * Holds an animation in a repeated part until a tap releases it, then reports the end. The marks
 * "pause" and "replay" record the limits of that part through the callbacks of repeat(), and
 * "replay" jumps back unless m_goesOn is set. Touches set the flags or move the frame; the end of
 * the animation, or a tap on the button, leads to finish().
 */
#include "ui/animation/TapTalk.h"

#include "sound/SoundManager.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"

TapTalk* TapTalk::create(const std::string& file, std::function<void()> done,
                         const Extras& extras) {
    return engine::make<TapTalk>(file, std::move(done), extras);
}

bool TapTalk::init(const std::string& file, std::function<void()> done, const Extras& extras) {
    if (!Layer::init()) {
        return false;
    }
    m_done = std::move(done);
    m_tapped = extras.tapped;
    m_button = extras.button;
    m_talk.player = RZSSPlayer::create(file, 1, extras.pictures);
    if (!m_talk.player) {
        // Waits for the scheduler, so that the caller has the layer in hand before "done" is
        // called.
        scheduleOnce(&TapTalk::finishLater, 0);
        return true;
    }
    m_talk.player->setPosition(m_place = extras.place);
    repeat(m_talk);
    for (const auto& [mark, action] : extras.marks) {
        m_talk.player->setCallbackWithTag(mark, [action](engine::Node*) { action(); });
    }
    if (extras.arrow) {
        m_talk.player->setCallbackWithTag(
            "arrow_in", [this, file = extras.arrow](engine::Node*) { addArrow(file); });
    }
    m_talk.player->setCallbackForEndOfAnimation([this](engine::Node*) { finish(); });
    addChild(m_talk.player);
    setTouchMode(engine::TouchMode::OneByOne);
    // Hears touches before the cover by which a caller may dim the screen.
    setTouchPriority(TouchPriority::POPUP - 1);
    setTouchEnabled(true);
    return true;
}

void TapTalk::repeat(Loop& loop) {
    // The callbacks keep a reference to the loop, which has to be a member of the layer. A new
    // "pause" of the talk forgets the last tap, so each repeated part needs its own.
    loop.player->setCallbackWithTag("pause", [this, &loop](engine::Node*) {
        loop.pause = loop.player->getCurrentFrame();
        if (&loop == &m_talk) {
            m_isTapped = m_goesOn = false;
        }
    });
    loop.player->setCallbackWithTag("replay", [this, &loop](engine::Node*) {
        // The frame after the mark: with marks on 30 and 59, a tap leads to 60, and without one
        // the player returns to 30.
        loop.replay = loop.player->getCurrentFrame() + 1;
        if (&loop == &m_talk && m_isTapped) {
            goOn();
        }
        if (!m_goesOn) {
            loop.player->specifyFrame(loop.pause);
        }
    });
}

void TapTalk::addArrow(const char* file) {
    if (m_arrow.player) {
        return;
    }
    m_arrow.player = RZSSPlayer::create(file, 1);
    if (m_arrow.player) {
        m_arrow.player->setPosition(m_place);
        repeat(m_arrow);
        addChild(m_arrow.player, 1);
    }
}

void TapTalk::setPaused(bool isPaused) {
    m_isPaused = isPaused;
    if (m_talk.player) {
        isPaused ? m_talk.player->pause() : m_talk.player->play();
    }
}

bool TapTalk::ccTouchBegan(engine::Touch*) {
    if (m_tapped && m_talk.replay > 0 && !m_isTapped && !m_isPaused) {
        m_tapped();
    }
    return true;
}

void TapTalk::ccTouchEnded(engine::Touch* touch) {
    if (m_isPaused || (m_tapped && m_talk.replay == 0)) {
        return;
    }
    if (m_button) {
        if (m_button->contains(touch->getLocation())) {
            SoundManager::playTapSE();
            finish();
        }
        return;
    }
    // Before the first "replay" the limit is still 0, so the tap is only remembered and takes
    // effect at that mark.
    m_isTapped = true;
    if (m_talk.player->getCurrentFrame() < m_talk.replay) {
        m_talk.player->specifyFrame(m_talk.replay);
        goOn();
    }
}

void TapTalk::goOn() {
    m_goesOn = true;
    if (m_arrow.player && m_arrow.player->getCurrentFrame() < m_arrow.replay) {
        m_arrow.player->specifyFrame(m_arrow.replay);
    }
}

// Keeps the back key from what lies under the talk.
void TapTalk::keyBackClicked() {
    if (!m_isPaused) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
    }
}

void TapTalk::finish() {
    // Taken out first, because removal may destroy the layer, and so that a second finish() calls
    // nothing.
    const auto done = std::exchange(m_done, {});
    removeFromParent();
    if (done) {
        done();
    }
}
