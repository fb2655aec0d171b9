#pragma once

#include <memory>

#include "sound/SoundPlayer.h"

// Plays Ogg Vorbis files over the framework's sound device. Each call only queues its work for a
// thread of its own, which reads the files.
class DeviceSoundPlayer : public SoundPlayer {
public:
    DeviceSoundPlayer();
    ~DeviceSoundPlayer() override;

    int playEffect(const std::string& name, const EffectUse& use) override;
    int playVoice(const std::string& name, float volume) override;
    void stop(int id) override;
    void setVolume(int id, float volume) override;
    void setPaused(int id, bool isPaused) override;
    void setVolumeOfKind(kits::Mixer::Kind kind, float volume) override;
    void stopKind(kits::Mixer::Kind kind) override;

    void playMusic(const std::string& name, float volume) override;
    void fadeToMusic(const std::string& name, float volume, float step, float threshold) override;
    void stopMusic() override;
    void setMusicVolume(float volume) override;
    void replayMusic() override;
    void rememberMusic(const std::string& name) override;
    void releaseAll() override;

private:
    class Worker;

    std::unique_ptr<Worker> m_worker;
    int m_nextId = 0;
};
