/*
 * Shares fifteen device ports out among buffered sounds, streams and music, and returns the port
 * that a sound went to. A play call picks a port by its lock and the time it last began, gets the
 * media from a cache, another port or the storage, and hands both to start(). Music has two ports
 * that take turns, and the one that began last counts as current.
 */
#include "sound/ports/WNSoundPlayer.h"

namespace lussetApp::sound {
namespace {

// Behind those that the game's own sounds use.
constexpr int kFirstPort = 16;
// The order must fit the spans in the header: eleven for buffers, two for streams, two for music.
// They become ports 16 to 30.
constexpr kits::Mixer::Kind kKinds[] = {
    kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Effects,
    kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Effects,
    kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Effects, kits::Mixer::Voices,
    kits::Mixer::Voices,  kits::Mixer::Music,   kits::Mixer::Music};
static_assert(kFirstPort + std::size(kKinds) <= lussetBase::SoundDevice::kPorts);

}  // namespace

WNSoundPlayer& WNSoundPlayer::instance() {
    static auto& player = *new WNSoundPlayer;
    return player;
}

// The ports are all made here, so the vector doesn't grow afterwards and the pointers handed out
// stay valid.
WNSoundPlayer::WNSoundPlayer() {
    int number = kFirstPort;
    for (const kits::Mixer::Kind kind : kKinds) {
        m_ports.emplace_back(number++, kind);
    }
}

WNPort* WNSoundPlayer::findUnlocked(Ports ports) {
    WNPort* found = nullptr;
    for (WNPort& port : ports) {
        // An empty port wins at once. Among the others a port that still plays can be taken too:
        // with starts at 100, 300 and 200 the one of 100 goes, unless it is locked.
        if (!port.getBindMedia()) {
            return &port;
        }
        if (!port.isLocked() && (!found || port.playTime() < found->playTime())) {
            found = &port;
        }
    }
    return found;
}

WNPort* WNSoundPlayer::findByFile(Ports ports, const std::string& file) {
    WNPort* found = nullptr;
    for (WNPort& port : ports) {
        const bool holdsFile = port.getBindMedia() && port.getBindMedia()->name == file;
        if (holdsFile && (!found || port.playTime() < found->playTime())) {
            found = &port;
        }
    }
    return found;
}

Media WNSoundPlayer::getBufferMedia(const std::string& file) {
    for (const auto* cache : {&m_preloaded, &m_played}) {
        if (const auto found = cache->find(file); found != cache->end()) {
            return found->second;
        }
    }
    // With the play cache off, a port that still holds the file spares a new read. With it on, the
    // file is read once and then kept in m_played.
    const WNPort* holder = m_keepsPlayed ? nullptr : findByFile(buffered(), file);
    Media media = holder ? holder->getBindMedia() : WNMedia::create(file);
    if (media && m_keepsPlayed) {
        m_played.emplace(file, media);
    }
    return media;
}

WNPort* WNSoundPlayer::start(WNPort* port, const Media& media, float volume, bool isLooping) {
    // bind() refuses null media, so a file that can't be read ends here as null.
    if (!port || !port->bind(media)) {
        return nullptr;
    }
    // A port that keeps its media may still be playing, and play() wouldn't begin that anew.
    port->stop();
    port->setLoop(isLooping);
    port->setGain(volume);
    port->play();
    return port;
}

WNPort* WNSoundPlayer::playBuffer(const std::string& file, float volume, bool isLooping,
                                  bool reuse) {
    WNPort* port = reuse ? findByFile(buffered(), file) : nullptr;
    // A locked holder isn't restarted; the file then goes to another port.
    if (port && !port->isLocked()) {
        return start(port, port->getBindMedia(), volume, isLooping);
    }
    port = findUnlocked(buffered());
    return port ? start(port, getBufferMedia(file), volume, isLooping) : nullptr;
}

WNPort* WNSoundPlayer::playStream(const std::string& file, float volume, bool isLooping) {
    WNPort* port = findUnlocked(streamed());
    return port ? start(port, WNMedia::create(file), volume, isLooping) : nullptr;
}

WNPort& WNSoundPlayer::getPlayingBGMPort() {
    WNPort& first = music()[0];
    WNPort& second = music()[1];
    // Before any music both times are -1 and the second port counts as current, so the first piece
    // goes to the first port.
    return first.playTime() > second.playTime() ? first : second;
}

WNPort* WNSoundPlayer::playBGM(const std::string& file, float volume, bool isLooping) {
    WNPort& current = getPlayingBGMPort();
    if (current.getBindMedia() && current.getBindMedia()->name == file) {
        current.setLoop(isLooping);
        current.setGain(volume);
        current.play();
        return &current;
    }
    // Read before the current piece is let go, so a missing file leaves the music as it was.
    const Media media = WNMedia::create(file);
    if (!media) {
        return nullptr;
    }
    current.unbind();
    return start(&current == &music()[0] ? &music()[1] : &music()[0], media, volume, isLooping);
}

void WNSoundPlayer::stopBufferPlay() {
    std::ranges::for_each(buffered(), &WNPort::stop);
}

void WNSoundPlayer::stopStreamPlay() {
    std::ranges::for_each(streamed(), &WNPort::stop);
}

void WNSoundPlayer::stopAllSound() {
    std::ranges::for_each(m_ports, &WNPort::stop);
}

void WNSoundPlayer::unbindAllPort() {
    for (WNPort& port : m_ports) {
        // unbind() refuses a locked port, so the lock has to go first.
        port.unlock();
        port.unbind();
    }
}

bool WNSoundPlayer::preload(const std::string& file) {
    const Media media = WNMedia::create(file);
    if (media) {
        m_preloaded.emplace(file, media);
    }
    return media != nullptr;
}

// Without "clears", what was kept so far still serves getBufferMedia().
void WNSoundPlayer::disablePlayBufferCache(bool clears) {
    m_keepsPlayed = false;
    if (clears) {
        m_played.clear();
    }
}

}  // namespace lussetApp::sound
