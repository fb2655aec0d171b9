#pragma once

#include <cstdint>

#include "engine/Geometry.h"
#include "framework/core/WeakPointer.h"

namespace lussetApp::movie {

enum MOVIE_STATUS {
    MOVIE_STARTED = 2,
    MOVIE_FINISHED = 3,
    // Sent by the application when it leaves and comes back.
    MOVIE_SUSPEND = 4,
    MOVIE_RESUME = 5,
};

class WNMoviePlayerEventListener {
public:
    virtual ~WNMoviePlayerEventListener() = default;
    virtual void statusChanged(MOVIE_STATUS status) = 0;
};

// Plays a movie in a view that Java lays over the screen. Everything fails before initialize().
class WNMoviePlayer {
public:
    static WNMoviePlayer& instance();

    bool initialize();
    // Hears every status on the main thread.
    void setEventListener(const WeakPointer<WNMoviePlayerEventListener>& listener) {
        m_listener = listener;
    }

    // A name that the storage knows.
    int32_t setFile(const char* name);
    int32_t setUrl(const char* address);
    // In design points.
    int32_t setViewRect(const engine::Rect& rect);
    bool isPlaying() const;
    bool isPaused() const;
    int32_t play();
    int32_t stop();
    int32_t pause();

    void statusChanged(MOVIE_STATUS status);

private:
    bool m_isInitialized = false;
    WeakPointer<WNMoviePlayerEventListener> m_listener;
};

}  // namespace lussetApp::movie
