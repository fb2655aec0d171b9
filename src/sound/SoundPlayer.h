#pragma once

#include <string>

#include "sound/EffectUse.h"

// One of the two ways to play sounds; SoundManager chooses, and names their files. Volumes are
// factors from 0 to 1 on top of those that the player of the game has set.
class SoundPlayer {
public:
    virtual ~SoundPlayer() = default;

    // An id to stop the sound by, or -1 when it can't be played.
    virtual int playEffect(const std::string& name, const EffectUse& use) = 0;
    virtual int playVoice(const std::string& name, float volume) = 0;
    virtual void stop(int id) = 0;
    virtual void setVolume(int id, float volume) = 0;
    virtual void setPaused(int id, bool isPaused) = 0;
    // Those that play now.
    virtual void setVolumeOfKind(kits::Mixer::Kind kind, float volume) = 0;
    virtual void stopKind(kits::Mixer::Kind kind) = 0;

    virtual void playMusic(const std::string& name, float volume) = 0;
    // Lowers the music by a step at a time until it is below the threshold, then plays the new one.
    virtual void fadeToMusic(const std::string& name, float volume, float step,
                             float threshold) = 0;
    virtual void stopMusic() = 0;
    virtual void setMusicVolume(float volume) = 0;
    // What was asked for last, also while music was switched off.
    virtual void replayMusic() = 0;
    virtual void rememberMusic(const std::string& name) = 0;

    // Ends all sounds and lets their files go, before it returns.
    virtual void releaseAll() = 0;
};
