#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "framework/platform/SoundDevice.h"
#include "sound/EffectUse.h"
#include "sound/MusicPlayer.h"

// Which port of the sound device plays what. Used by one thread.
class SoundPorts {
public:
    ~SoundPorts() { releaseAll(); }

    // The same effect starts again on its port, but not within a quarter of a second unless it may
    // overlap. When all ports are taken, the effect that began first gives way.
    void playEffect(int id, const std::string& name, const EffectUse& use);
    // Two at a time; a third is left out.
    void playVoice(int id, const std::string& name, float volume);
    // An id that another sound has taken the port from is ignored.
    void stop(int id);
    void setVolume(int id, float volume);
    void setPaused(int id, bool isPaused);
    void setVolumeOfKind(kits::Mixer::Kind kind, float volume);
    void stopKind(kits::Mixer::Kind kind);
    void releaseAll();
    // Lets the files of effects go that began longer ago.
    void releaseIdleEffects(int64_t milliseconds);

    MusicPlayer& music() { return m_music; }

private:
    // Numbers of the device's ports.
    enum { FIRST_EFFECT = 0, FIRST_VOICE = 12, FIRST_MUSIC = 14, PORTS = 16 };

    struct Port {
        std::string file;
        kits::Mixer::Kind kind = kits::Mixer::Effects;
        int id = -1;
        int64_t boundAt = 0;
        int64_t playedAt = 0;
    };

    class Music : public MusicPlayer {
    public:
        explicit Music(SoundPorts& ports) : m_ports(ports) {}

    protected:
        bool start(const std::string& name, float volume) override;
        void end() override;
        void changeVolume(float volume) override;

    private:
        SoundPorts& m_ports;
    };

    bool bind(int port, const std::string& name, kits::Mixer::Kind kind);
    void play(int port, int id, float volume, bool isLooping);
    int findPort(int id) const;

    lussetBase::SoundDevice& m_device = lussetBase::SoundDevice::getDevice();
    std::array<Port, PORTS> m_ports;
    Music m_music{*this};
};
