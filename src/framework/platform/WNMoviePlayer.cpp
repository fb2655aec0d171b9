/*
 * Steers the one movie view through a Java manager and reports its state to one listener. Commands
 * go straight to Java and come back as LT_SUCCESS or LT_FAILURE. Started and finished take the
 * other way: Java's callbacks post them to the main thread, where statusChanged() hands them to
 * the listener. Suspend and resume also pass through statusChanged(), which tells Java about them
 * first.
 */
#include "framework/platform/WNMoviePlayer.h"

#include <cmath>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/JavaClass.h"
#include "framework/core/LTStorage.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_WNMoviePlayer.h"

namespace lussetApp::movie {

namespace {

const engine::JavaClass g_manager(JAVA_PACKAGE "WNMoviePlayerManager");

// No answer from Java counts as a no, so both end as LT_FAILURE.
template <class... Arguments>
int32_t request(const char* method, const Arguments&... arguments) {
    return g_manager.call<bool>(method, arguments...).value_or(false) ? LT_SUCCESS : LT_FAILURE;
}

// Doubled, rounded and halved: 10.3 becomes 20.6, 21 and then 10.5.
float toHalfPixel(float value) {
    return std::round(2 * value) / 2;
}

}  // namespace

WNMoviePlayer& WNMoviePlayer::instance() {
    static WNMoviePlayer player;
    return player;
}

bool WNMoviePlayer::initialize() {
    if (!m_isInitialized) {
        // Set before the rectangle, because setViewRect() refuses to work while this is false.
        m_isInitialized = true;
        setViewRect({{}, engine::Director::instance().getWindowSize()});
    }
    return true;
}

int32_t WNMoviePlayer::setFile(const char* name) {
    std::string path;
    if (!m_isInitialized || !name ||
        lussetBase::LTStorage::lookupFilePath(name, lussetBase::STORAGE_READ, path) < 0) {
        return LT_FAILURE;
    }
    return request("setFile", path);
}

int32_t WNMoviePlayer::setUrl(const char* address) {
    return m_isInitialized && address ? request("setUri", address) : LT_FAILURE;
}

int32_t WNMoviePlayer::setViewRect(const engine::Rect& rect) {
    if (!m_isInitialized) {
        return LT_FAILURE;
    }
    // In a frame 1000 high, with a scale of 2 and the viewport at 0, a rectangle 50 high at y 100
    // covers 200 to 300 from the bottom, so its top edge lies at 1000 - 300 = 700.
    const engine::GLView& view = engine::GLView::instance();
    const float scale = view.getScale();
    const float width = rect.width * scale;
    const float height = rect.height * scale;
    const float x = rect.x * scale + view.getViewport().x;
    // Java's places are counted from the top.
    const float y = view.getFrameSize().height - (height + (rect.y * scale + view.getViewport().y));
    return request("setRect", toHalfPixel(x), toHalfPixel(y), width, height);
}

bool WNMoviePlayer::isPlaying() const {
    return m_isInitialized && request("isPlaying") == LT_SUCCESS;
}

bool WNMoviePlayer::isPaused() const {
    return m_isInitialized && request("isPaused") == LT_SUCCESS;
}

int32_t WNMoviePlayer::play() {
    return m_isInitialized ? request("play") : LT_FAILURE;
}

int32_t WNMoviePlayer::stop() {
    if (!m_isInitialized) {
        return LT_FAILURE;
    }
    // Java's answer is dropped, so after initialize() this reports success even if Java says no.
    request("stop");
    return LT_SUCCESS;
}

int32_t WNMoviePlayer::pause() {
    if (!m_isInitialized) {
        return LT_FAILURE;
    }
    request("pause");
    return LT_SUCCESS;
}

void WNMoviePlayer::statusChanged(MOVIE_STATUS status) {
    if (m_isInitialized && status == MOVIE_SUSPEND) {
        g_manager.call("onSuspend");
    } else if (m_isInitialized && status == MOVIE_RESUME) {
        g_manager.call("onResume");
    }
    if (m_listener) {
        m_listener->statusChanged(status);
    }
}

}  // namespace lussetApp::movie

using namespace lussetApp::movie;

void Java_jp_co_wenara_lusset_lib_WNMoviePlayer_nativeCallbackMovieStarted(JNIEnv*, jclass) {
    postToMainThread([] { WNMoviePlayer::instance().statusChanged(MOVIE_STARTED); });
}

void Java_jp_co_wenara_lusset_lib_WNMoviePlayer_nativeCallbackMovieFinished(JNIEnv*, jclass) {
    postToMainThread([] { WNMoviePlayer::instance().statusChanged(MOVIE_FINISHED); });
}
