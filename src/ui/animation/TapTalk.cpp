#include "ui/animation/TapTalk.h"

#include "ui/util/ScreenGeometry.h"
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
    m_player = RZSSPlayer::create(file, 1, extras.pictures);
    if (!m_player) {
        scheduleOnce(&TapTalk::finishLater, 0);
        return true;
    }
    m_player->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_player->setCallbackWithTag("pause", [this](engine::Node*) {
        m_isTapped = false;
        m_pause = m_player->getCurrentFrame();
    });
    m_player->setCallbackWithTag("replay", [this](engine::Node*) {
        m_replay = m_player->getCurrentFrame() + 1;
        if (!m_isTapped) {
            m_player->specifyFrame(m_pause);
        }
    });
    for (const auto& [mark, action] : extras.marks) {
        m_player->setCallbackWithTag(mark, [action](engine::Node*) { action(); });
    }
    m_player->setCallbackForEndOfAnimation([this](engine::Node*) { finish(); });
    addChild(m_player);
    setTouchMode(engine::TouchMode::OneByOne);
    // Whatever it dims lies under it.
    setTouchPriority(TouchPriority::POPUP - 1);
    setTouchEnabled(true);
    return true;
}

void TapTalk::setPaused(bool isPaused) {
    m_isPaused = isPaused;
    if (m_player) {
        isPaused ? m_player->pause() : m_player->play();
    }
}

void TapTalk::ccTouchEnded(engine::Touch*) {
    if (m_isPaused) {
        return;
    }
    m_isTapped = true;
    if (m_player->getCurrentFrame() < m_replay) {
        m_player->specifyFrame(m_replay);
    }
}

void TapTalk::finish() {
    const auto done = std::exchange(m_done, {});
    removeFromParent();
    if (done) {
        done();
    }
}
