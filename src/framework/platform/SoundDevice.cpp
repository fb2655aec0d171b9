/*
 * Plays sound files through the mixer on numbered ports. bind() opens a source at once, so an
 * unplayable file is refused there; the first play() uses that source, and later ones open another
 * from the bytes the port keeps. A port counts as bound while it has a file, and boundPort() gives
 * null for a free or invalid number, which the other methods then ignore. A start is told by
 * play(), an end by the mixer or by stop().
 */
#include "framework/platform/SoundDevice.h"

#include <cmath>
#include <numbers>

#include "engine/JavaClass.h"
#include "kits/audio/AudioOutput.h"
#include "kits/audio/VorbisSource.h"

using kits::AudioOutput;
using kits::Mixer;

static const engine::JavaClass g_javaHelper("jp/co/wenara/lusset/lib/LTJNIHelper");

namespace lussetBase {
namespace {

// The gain that the mixer takes: 0.5 lowers a sound by 10 dB, 0.1 silences it.
float loudnessOf(float gain) {
    constexpr float kSilent = 0.1f;
    if (gain <= kSilent) {
        return 0;
    }
    // A gain of 0.9 gives about -3 dB and a factor of 0.71, 0.2 about -31 dB and 0.03. Full gain
    // is set apart, since the logarithm's argument would be 0.
    const float decibels = gain < 1 ? 10 * std::numbers::ln2_v<float> / std::log(1 - gain) : 0;
    return std::pow(10.0f, decibels / 20);
}

}  // namespace

SoundDevice& SoundDevice::getDevice() {
    // The audio thread may outlive the end of main().
    static auto& device = *new SoundDevice();
    return device;
}

bool SoundDevice::initialize() {
    m_isInitialized = AudioOutput::open();
    // Muted only if Java says yes to both questions; a missing answer leaves the sound on.
    setSilentMode(g_javaHelper.call<bool>("isSoundStateRecieverMapped").value_or(false) &&
                  g_javaHelper.call<bool>("isAudioSilentMode").value_or(false));
    return m_isInitialized;
}

void SoundDevice::terminate() {
    // The ports go first, so their sounds are stopped and their ends told before the output
    // closes.
    for (int port = 0; port < kPorts; ++port) {
        unbind(port);
    }
    m_isInitialized = false;
    AudioOutput::close();
}

SoundDevice::Port* SoundDevice::boundPort(int port) {
    return port >= 0 && port < kPorts && m_ports[port].file ? &m_ports[port] : nullptr;
}

bool SoundDevice::bind(int port, std::shared_ptr<const std::string> file, Mixer::Kind kind) {
    if (!m_isInitialized || port < 0 || port >= kPorts || boundPort(port)) {
        return false;
    }
    auto source = kits::VorbisSource::create(file);
    if (!source) {
        return false;
    }
    m_ports[port] = {std::move(file), kind, std::move(source)};
    return true;
}

void SoundDevice::unbind(int port) {
    if (boundPort(port)) {
        stop(port);
        // Gain and looping are reset as well, so settings don't carry over to the next sound.
        m_ports[port] = {};
    }
}

bool SoundDevice::play(int port) {
    Port* bound = boundPort(port);
    if (!bound || getPortStatus(port) == PortStatus::Playing) {
        return bound;
    }
    // Null from the second start on, as the first one gave the source to the mixer.
    std::unique_ptr<kits::SampleSource> source = std::move(bound->source);
    if (!source) {
        source = kits::VorbisSource::create(bound->file);
    }
    if (!source) {
        return false;
    }
    // Told before the mixer gets the sound, whose end could otherwise be told first from the audio
    // thread.
    tell(Event::Began, port);
    // Each start has its own flag, shared with the mixer's closure: a late end of the previous
    // sound can't use up the end of this one.
    bound->hasEnded = std::make_shared<std::atomic_flag>();
    bound->voice = Mixer::instance().play(
        std::move(source), bound->kind, loudnessOf(bound->gain), bound->isLooping,
        [this, port, hasEnded = bound->hasEnded] { tellEnd(port, *hasEnded); }, true);
    return true;
}

void SoundDevice::stop(int port) {
    const Port* bound = boundPort(port);
    if (bound && bound->voice) {
        bound->voice->stop();
        // If the mixer tells this end too, the flag lets only one of them through.
        tellEnd(port, *bound->hasEnded);
    }
}

void SoundDevice::setGain(int port, float gain) {
    if (Port* bound = boundPort(port)) {
        bound->gain = std::clamp(gain, 0.0f, 1.0f);
        if (bound->voice) {
            bound->voice->setGain(loudnessOf(bound->gain));
        }
    }
}

void SoundDevice::setPaused(int port, bool isPaused) {
    if (const Port* bound = boundPort(port); bound && bound->voice) {
        bound->voice->setPaused(isPaused);
    }
}

void SoundDevice::setLoop(int port, bool isLooping) {
    if (Port* bound = boundPort(port)) {
        bound->isLooping = isLooping;
        if (bound->voice) {
            bound->voice->setLoop(isLooping);
        }
    }
}

SoundDevice::PortStatus SoundDevice::getPortStatus(int port) {
    const Port* bound = boundPort(port);
    if (!bound) {
        return PortStatus::Free;
    }
    return bound->voice && bound->voice->isPlaying() ? PortStatus::Playing : PortStatus::Ready;
}

void SoundDevice::setListener(Listener listener) {
    const std::lock_guard lock(m_listenerMutex);
    m_listener = std::move(listener);
}

void SoundDevice::tell(Event event, int port) {
    // Held during the callback, so setListener() waits for a running call and none reaches the old
    // listener afterwards. The listener therefore must not call setListener(), nor start or stop a
    // port: that can lock this mutex again on the same thread.
    const std::lock_guard lock(m_listenerMutex);
    if (m_listener) {
        m_listener(event, port);
    }
}

void SoundDevice::tellEnd(int port, std::atomic_flag& hasEnded) {
    if (!hasEnded.test_and_set()) {
        tell(Event::Ended, port);
    }
}

void SoundDevice::setSilentMode(bool isSilent) {
    Mixer::instance().setMuted(isSilent);
}

}  // namespace lussetBase
