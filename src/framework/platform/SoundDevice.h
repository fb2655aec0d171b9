#pragma once

#include <array>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "kits/audio/Mixer.h"

namespace lussetBase {

// The framework's sound output: numbered ports that sounds are bound to. One thread uses the ports;
// until the framework was started with sound, every port refuses.
class SoundDevice {
public:
    static constexpr int kPorts = 32;
    enum class PortStatus { Free, Ready, Playing };
    enum class Event { Began = 1, Ended };
    using Listener = std::function<void(Event event, int port)>;

    static SoundDevice& getDevice();

    bool initialize();
    void terminate();

    // Binds a sound, the bytes of its file, to a free port; false when it can't be played.
    bool bind(int port, std::shared_ptr<const std::string> file, kits::Mixer::Kind kind);
    void unbind(int port);
    // From the beginning; a port that plays goes on.
    bool play(int port);
    void stop(int port);
    // From 0 to 1, as a slider has it: half of it is a third of the loudness.
    void setGain(int port, float gain);
    void setLoop(int port, bool isLooping);
    // Of a sound that plays.
    void setPaused(int port, bool isPaused);
    PortStatus getPortStatus(int port);

    // Every start is told as begun and, once, as ended, the latter mostly on the audio thread.
    // After the listener was taken away it is not called any more.
    void setListener(Listener listener);

    // The phone's own switch: the ports' sounds go on, unheard. Any thread may tell it.
    void setSilentMode(bool isSilent);

private:
    struct Port {
        std::shared_ptr<const std::string> file;
        kits::Mixer::Kind kind = kits::Mixer::Effects;
        // Opened already, for the first play.
        std::unique_ptr<kits::SampleSource> source;
        float gain = 1;
        bool isLooping = false;
        std::shared_ptr<kits::Voice> voice;
        std::shared_ptr<std::atomic_flag> hasEnded;
    };

    Port* boundPort(int port);
    void tell(Event event, int port);
    void tellEnd(int port, std::atomic_flag& hasEnded);

    std::atomic<bool> m_isInitialized = false;
    std::array<Port, kPorts> m_ports;
    std::mutex m_listenerMutex;
    Listener m_listener;
};

}  // namespace lussetBase
