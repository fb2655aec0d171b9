/*
 * Shares out the sound device's fixed ports: 0 to 11 for effects, 12 and 13 for voices, 14 for
 * music. A request picks a port, bind() reads the file into it and play() starts it under the
 * caller's id. m_ports mirrors what was bound, and later calls find their port there by id or by
 * kind. Music reaches its port through the start(), end() and changeVolume() that MusicPlayer
 * calls.
 */
#include "sound/SoundPorts.h"

#include "framework/core/Clock.h"
#include "framework/core/LTStorage.h"

using kits::Mixer;
using PortStatus = lussetBase::SoundDevice::PortStatus;

namespace {

constexpr int64_t kShortestRepeat = 250;  // milliseconds

}  // namespace

bool SoundPorts::bind(int port, const std::string& name, Mixer::Kind kind) {
    m_device.unbind(port);
    // The entry is cleared before anything can fail, so a file that can't be read or bound leaves
    // the port marked as free.
    m_ports[port] = {};
    const auto bytes = std::make_shared<std::string>();
    if (lussetBase::LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, *bytes) < 0 ||
        !m_device.bind(port, bytes, kind)) {
        return false;
    }
    m_ports[port].file = name;
    m_ports[port].kind = kind;
    m_ports[port].boundAt = Clock::monotonicMilliseconds();
    return true;
}

void SoundPorts::play(int port, int id, float volume, bool isLooping) {
    // Taking over the entry makes the previous id unknown to findPort(), so its owner can't stop
    // or change the new sound.
    m_ports[port].id = id;
    m_ports[port].playedAt = Clock::monotonicMilliseconds();
    m_device.stop(port);
    m_device.setLoop(port, isLooping);
    m_device.setGain(port, volume);
    m_device.play(port);
}

void SoundPorts::playEffect(int id, const std::string& name, const EffectUse& use) {
    const int64_t now = Clock::monotonicMilliseconds();
    int chosen = -1;
    int oldest = FIRST_EFFECT;
    for (int port = FIRST_EFFECT; port < FIRST_VOICE; ++port) {
        const Port& candidate = m_ports[port];
        if (candidate.file == name) {
            // The time counts from the binding, not from the last play: bound at 1000, a request
            // at 1200 is dropped and one at 1251 starts the sound again. An effect that may
            // overlap looks for another port during that time.
            if (now - candidate.boundAt > kShortestRepeat) {
                play(port, id, use.volume, use.isLooping);
                return;
            }
            if (!use.mayOverlap) {
                return;
            }
        } else if (candidate.file.empty() && chosen == -1) {
            chosen = port;
        }
        if (candidate.playedAt < m_ports[oldest].playedAt) {
            oldest = port;
        }
    }
    // A free port comes first. Otherwise the one with the earliest start is taken, whether or not
    // it still plays.
    chosen = chosen == -1 ? oldest : chosen;
    if (bind(chosen, name, use.kind)) {
        play(chosen, id, use.volume, use.isLooping);
    }
}

void SoundPorts::playVoice(int id, const std::string& name, float volume) {
    for (int port = FIRST_VOICE; port < FIRST_MUSIC; ++port) {
        // The search ends at the first port that isn't playing, even if the file then can't be
        // bound.
        if (m_device.getPortStatus(port) != PortStatus::Playing) {
            if (bind(port, name, Mixer::Voices)) {
                play(port, id, volume, false);
            }
            return;
        }
    }
}

int SoundPorts::findPort(int id) const {
    for (int port = 0; port < PORTS; ++port) {
        // Free ports and the music port carry -1, so without this check an id of -1 would match
        // one of them.
        if (id != -1 && m_ports[port].id == id) {
            return port;
        }
    }
    return -1;
}

void SoundPorts::stop(int id) {
    m_device.stop(findPort(id));
}

void SoundPorts::setVolume(int id, float volume) {
    m_device.setGain(findPort(id), volume);
}

void SoundPorts::setPaused(int id, bool isPaused) {
    m_device.setPaused(findPort(id), isPaused);
}

void SoundPorts::setVolumeOfKind(Mixer::Kind kind, float volume) {
    for (int port = 0; port < PORTS; ++port) {
        // An effect port may hold the sound of a movie, whose kind is Music, so the range of port
        // numbers can't stand in for the kind.
        if (m_ports[port].kind == kind) {
            m_device.setGain(port, volume);
        }
    }
}

void SoundPorts::stopKind(Mixer::Kind kind) {
    for (int port = 0; port < PORTS; ++port) {
        if (m_ports[port].kind == kind) {
            m_device.stop(port);
        }
    }
}

void SoundPorts::releaseAll() {
    // Music has to forget its current piece along with the file. Otherwise a later request for the
    // same name would count as already playing and only set the volume.
    m_music.stop();
    for (int port = 0; port < PORTS; ++port) {
        m_device.unbind(port);
        m_ports[port] = {};
    }
}

void SoundPorts::releaseIdleEffects(int64_t milliseconds) {
    const int64_t now = Clock::monotonicMilliseconds();
    for (int port = FIRST_EFFECT; port < FIRST_VOICE; ++port) {
        if (!m_ports[port].file.empty() && now - m_ports[port].playedAt > milliseconds) {
            m_device.unbind(port);
            m_ports[port] = {};
        }
    }
}

bool SoundPorts::Music::start(const std::string& name, float volume) {
    if (!m_ports.bind(FIRST_MUSIC, name, Mixer::Music)) {
        return false;
    }
    m_ports.play(FIRST_MUSIC, -1, volume, true);
    return true;
}

void SoundPorts::Music::end() {
    // The file stays bound; bind() lets it go when the next piece starts, or releaseAll() does.
    m_ports.m_device.stop(FIRST_MUSIC);
}

void SoundPorts::Music::changeVolume(float volume) {
    m_ports.m_device.setGain(FIRST_MUSIC, volume);
}
