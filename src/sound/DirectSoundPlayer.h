#pragma once

#include "engine/Object.h"
#include "sound/SoundPlayer.h"
#include "sound/SoundPorts.h"

// Plays over the framework's sound device at once, on the caller's thread, which waits for the
// files. For tools; the game has the other two.
class DirectSoundPlayer : public SoundPlayer {
public:
    DirectSoundPlayer();
    ~DirectSoundPlayer() override;

    int playEffect(const std::string& name, const EffectUse& use) override;
    int playVoice(const std::string& name, float volume) override;
    void stop(int id) override { m_ports.stop(id); }
    void setVolume(int id, float volume) override { m_ports.setVolume(id, volume); }
    void setPaused(int id, bool isPaused) override { m_ports.setPaused(id, isPaused); }
    void setVolumeOfKind(kits::Mixer::Kind kind, float volume) override {
        m_ports.setVolumeOfKind(kind, volume);
    }
    void stopKind(kits::Mixer::Kind kind) override { m_ports.stopKind(kind); }

    void playMusic(const std::string& name, float volume) override;
    void fadeToMusic(const std::string& name, float volume, float step, float threshold) override;
    void stopMusic() override { m_ports.music().stop(); }
    void setMusicVolume(float volume) override { m_ports.music().setVolume(volume); }
    void replayMusic() override { m_ports.music().replay(); }
    void rememberMusic(const std::string& name) override { m_ports.music().remember(name); }
    void releaseAll() override { m_ports.releaseAll(); }

private:
    // Steps of a fade, and the end of files that nobody hears any more.
    class Steps;

    SoundPorts m_ports;
    engine::Ref<Steps> m_steps;
    int m_nextId = 0;
};
