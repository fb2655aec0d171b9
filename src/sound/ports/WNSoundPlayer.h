#pragma once

#include <map>
#include <span>
#include <vector>

#include "sound/ports/WNPort.h"

namespace lussetApp::sound {

// Plays sounds over ports of its own, beside the game's, and hands the port out: for whoever wants
// to follow a sound, hold it or fade it. Main thread only.
class WNSoundPlayer {
public:
    static WNSoundPlayer& instance();

    // Null when the file can't be played or all ports are locked. "reuse" takes the port that holds
    // the file already.
    WNPort* playBuffer(const std::string& file, float volume, bool isLooping, bool reuse);
    WNPort* playStream(const std::string& file, float volume, bool isLooping);
    // Music that plays already takes the volume and goes on.
    WNPort* playBGM(const std::string& file, float volume, bool isLooping);
    // The port whose music began last.
    WNPort& getPlayingBGMPort();

    void stopBufferPlay();
    void stopStreamPlay();
    void stopBGM() { getPlayingBGMPort().stop(); }
    void stopAllSound();
    // Locked or not.
    void unbindAllPort();

    // Files that stay in memory.
    bool preload(const std::string& file);
    void clearPreloadBufferCache() { m_preloaded.clear(); }
    // With it on, all that playBuffer() plays stays, too.
    void enablePlayBufferCache() { m_keepsPlayed = true; }
    void disablePlayBufferCache(bool clears);

private:
    using Ports = std::span<WNPort>;

    WNSoundPlayer();
    Ports buffered() { return Ports(m_ports).first(11); }
    Ports streamed() { return Ports(m_ports).subspan(11, 2); }
    Ports music() { return Ports(m_ports).last(2); }
    // A free port, or else the one that isn't locked and began first.
    static WNPort* findUnlocked(Ports ports);
    static WNPort* findByFile(Ports ports, const std::string& file);
    static WNPort* start(WNPort* port, const Media& media, float volume, bool isLooping);
    Media getBufferMedia(const std::string& file);

    std::vector<WNPort> m_ports;
    std::map<std::string, Media> m_preloaded;
    std::map<std::string, Media> m_played;
    bool m_keepsPlayed = false;
};

}  // namespace lussetApp::sound
