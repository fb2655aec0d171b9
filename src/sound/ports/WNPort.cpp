/*
 * Ties one numbered port of the sound device to the media bound to it and keeps the gain, the time
 * of the last play and a lock beside it. Binding comes first, since play() and both kinds of lock
 * refuse an empty port. A lock stops bind() and unbind() from changing the sound, but play, stop,
 * gain and loop still work.
 */
#include "sound/ports/WNPort.h"

#include "framework/core/Clock.h"
#include "framework/core/LTStorage.h"

using lussetBase::SoundDevice;

namespace lussetApp::sound {

Media WNMedia::create(const std::string& name) {
    auto bytes = std::make_shared<std::string>();
    if (lussetBase::LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, *bytes) < 0) {
        return nullptr;
    }
    return std::make_shared<const WNMedia>(name, std::move(bytes));
}

bool WNPort::bind(const Media& media) {
    // A locked port still answers true for the very media object it holds, so a caller can go on
    // with it; the same file read anew is another object and is refused.
    if (!media || isLocked()) {
        return media && media == m_media;
    }
    if (media == m_media) {
        return true;
    }
    // Also for the same file read anew, or the device would keep the old one.
    unbind();
    if (!SoundDevice::getDevice().bind(m_number, media->bytes, m_kind)) {
        return false;
    }
    m_media = media;
    return true;
}

bool WNPort::unbind() {
    if (m_media && isLocked()) {
        return false;
    }
    SoundDevice::getDevice().unbind(m_number);
    m_media = nullptr;
    return true;
}

bool WNPort::play() {
    if (!m_media) {
        return false;
    }
    m_playedAt = Clock::monotonicMilliseconds();
    SoundDevice::getDevice().setGain(m_number, m_gain);
    return SoundDevice::getDevice().play(m_number);
}

void WNPort::stop() {
    SoundDevice::getDevice().stop(m_number);
}

bool WNPort::isPlaying() const {
    return SoundDevice::getDevice().getPortStatus(m_number) == SoundDevice::PortStatus::Playing;
}

void WNPort::setGain(float gain) {
    m_gain = std::clamp(gain, 0.f, 1.f);
    SoundDevice::getDevice().setGain(m_number, m_gain);
}

void WNPort::setLoop(bool isLooping) {
    SoundDevice::getDevice().setLoop(m_number, isLooping);
}

bool WNPort::lockUntil(std::optional<int64_t> end) {
    if (!m_media || isLocked()) {
        return false;
    }
    m_lockEnd = end;
    return m_isLocked = true;
}

bool WNPort::lockOnTime(int64_t milliseconds) {
    return lockUntil(Clock::monotonicMilliseconds() + milliseconds);
}

bool WNPort::isLocked() {
    // A timed lock ends when someone asks, not by a timer: with an end of 5000 it still holds at
    // 5000 and is gone at 5001. Without an end it stays until unlock().
    if (m_isLocked && m_lockEnd && Clock::monotonicMilliseconds() > *m_lockEnd) {
        m_isLocked = false;
    }
    return m_isLocked;
}

}  // namespace lussetApp::sound
