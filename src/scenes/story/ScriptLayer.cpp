/*
 * Passes time and touches on to the StoryPlay that it owns. start creates that object and only
 * then schedules update, which relies on it without a check; the other methods can be called
 * earlier. A touch either turns pages while it is held or counts as one tap when it ends, never
 * both.
 */
#include "scenes/story/ScriptLayer.h"

#include "scenes/story/StoryPlay.h"

// Defined here because the header only declares StoryPlay, and unique_ptr needs the whole type to
// delete it.
ScriptLayer::ScriptLayer() = default;
ScriptLayer::~ScriptLayer() = default;

ScriptLayer* ScriptLayer::create() {
    return engine::make<ScriptLayer>();
}

bool ScriptLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    setContentSize({320, 480});
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TOUCH_PRIORITY);
    setTouchEnabled(true);
    return true;
}

void ScriptLayer::start(std::string script) {
    m_play = std::make_unique<StoryPlay>(*this, std::move(script));
    scheduleUpdate();
}

bool ScriptLayer::checkEnd() const {
    return m_play && m_play->hasEnded();
}

bool ScriptLayer::isPlayingMovie() const {
    return m_play && m_play->movie.isPlaying();
}

void ScriptLayer::update(float dt) {
    constexpr float SECONDS_FOR_A_PAGE = 0.05f;
    // Holding turns pages only where the story waits for a tap, and not once it has an epilogue.
    if (m_isTouched && m_play->isWaitingForTap() && !m_play->hasEpilogue()) {
        m_touchSeconds += dt;
        // At most one page a frame, and the surplus is dropped: with frames of 0.02 seconds a page
        // turns on every third one, at 0.06.
        if (m_touchSeconds >= SECONDS_FOR_A_PAGE) {
            m_touchSeconds = 0;
            m_hasTurnedPages = true;
            m_play->turnPage();
        }
    }
    m_play->update(dt);
}

bool ScriptLayer::ccTouchBegan(engine::Touch*) {
    m_isTouched = true;
    m_hasTurnedPages = false;
    m_touchSeconds = 0;
    // Claims the touch; otherwise its end would not be reported here.
    return true;
}

void ScriptLayer::ccTouchEnded(engine::Touch*) {
    if (m_play && m_isTouched && !m_hasTurnedPages) {
        m_play->tap();
    }
    m_isTouched = false;
}
