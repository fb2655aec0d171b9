#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/platform/SoundDevice.h"

namespace lussetApp::sound {

// A sound file in memory, for as long as a cache or a port holds it.
struct WNMedia {
    std::string name;
    std::shared_ptr<const std::string> bytes;

    // Null when there is no such file.
    static std::shared_ptr<const WNMedia> create(const std::string& name);
};
using Media = std::shared_ptr<const WNMedia>;

// One port of the sound device. Locked, it keeps its sound.
class WNPort {
public:
    WNPort(int number, kits::Mixer::Kind kind) : m_number(number), m_kind(kind) {}

    int getPortNo() const { return m_number; }
    const Media& getBindMedia() const { return m_media; }
    // False when it is locked or the device can't play the file.
    bool bind(const Media& media);
    bool unbind();

    // From the beginning; what plays already goes on.
    bool play();
    void stop();
    bool isPlaying() const;
    void setGain(float gain);
    float getGain() const { return m_gain; }
    void setLoop(bool isLooping);
    // When it last began, in milliseconds; -1 before the first time.
    int64_t playTime() const { return m_playedAt; }

    // Only something that is bound can be locked, and only once.
    bool lock() { return lockUntil(std::nullopt); }
    bool lockOnTime(int64_t milliseconds);
    void unlock() { m_isLocked = false; }
    bool isLocked();

private:
    bool lockUntil(std::optional<int64_t> end);

    int m_number;
    kits::Mixer::Kind m_kind;
    Media m_media;
    float m_gain = 1;
    int64_t m_playedAt = -1;
    bool m_isLocked = false;
    std::optional<int64_t> m_lockEnd;
};

}  // namespace lussetApp::sound
