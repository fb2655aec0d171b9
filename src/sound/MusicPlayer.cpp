/*
 * Turns requests for music into calls of start(), end() and changeVolume(), which a derived class
 * supplies. The last name asked for is kept even when it can't start, so that replay() can try it
 * again. fadeTo() starts nothing itself: step() lowers the volume call by call and then switches
 * through replay().
 */
#include "sound/MusicPlayer.h"

#include "sound/SoundManager.h"

bool MusicPlayer::request(const std::string& name, float volume) {
    m_requested = name;
    if (!m_current.empty() && m_current == name) {
        m_isFading = false;
        setVolume(volume);
        return false;
    }
    return true;
}

void MusicPlayer::play(const std::string& name, float volume) {
    if (!request(name, volume)) {
        return;
    }
    stop();
    if (start(name, volume)) {
        m_current = name;
    }
}

void MusicPlayer::fadeTo(const std::string& name, float volume, float step, float threshold) {
    if (request(name, volume)) {
        m_isFading = true;
        m_level = SoundManager::STANDARD_VOLUME;
        m_step = step;
        m_threshold = threshold;
    }
}

void MusicPlayer::stop() {
    m_isFading = false;
    if (!m_current.empty()) {
        m_current.clear();
        end();
    }
}

void MusicPlayer::setVolume(float volume) {
    if (!m_current.empty()) {
        changeVolume(volume);
    }
}

void MusicPlayer::replay() {
    if (!m_requested.empty()) {
        play(m_requested, SoundManager::STANDARD_VOLUME);
    }
}

void MusicPlayer::step() {
    if (!m_isFading) {
        return;
    }
    // With a step of 0.167 and a threshold of 0.1 the level goes from 0.669 over 0.502, 0.335 and
    // 0.168 to 0.001, and the fifth call switches. A step of 0 would never get there, so it
    // switches at once.
    if (m_level < m_threshold || m_step <= 0) {
        m_isFading = false;
        replay();
        return;
    }
    m_level -= m_step;
    setVolume(std::max(m_level, 0.0f));
}
