#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Object.h"
#include "sound/SoundPlayer.h"

// Plays the sound banks (".awb") of the audio kit on the main thread. They are read in the
// background, and a sound starts with the frame in which its bank is there.
class KitSoundPlayer : public SoundPlayer {
public:
    KitSoundPlayer();
    ~KitSoundPlayer() override;

    // A new instance of an effect ends the one that plays.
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
    class FrameUpdate;
    class Music;

    struct Bank {
        std::string bytes;  // empty when it can't be read
        std::atomic<bool> isRead = false;
    };
    struct CachedBank {
        std::shared_ptr<Bank> bank;
        int64_t lastUse;
    };
    struct Sound {
        int id;
        kits::Mixer::Kind kind;
        std::shared_ptr<Bank> bank;
        float volume;
        bool isLooping;
        bool isStopping = false;
        bool isPaused = false;
        std::shared_ptr<kits::Voice> voice;  // null until the bank is there
    };

    void update(float dt);
    static bool hasEnded(Sound& sound);
    int add(kits::Mixer::Kind kind, std::shared_ptr<Bank> bank, float volume, bool isLooping);
    // Null when there is no such file, or too many others are in use.
    std::shared_ptr<Bank> effectBank(const std::string& name);
    static std::shared_ptr<Bank> readBank(const std::string& name);

    engine::Ref<FrameUpdate> m_frameUpdate;
    std::unique_ptr<Music> m_music;
    std::vector<Sound> m_sounds;
    std::map<std::string, CachedBank> m_effectBanks;
    int m_nextId = 0;
};
