#pragma once

#include <string>

// Plays the game's music, effects and voices by the names of their files ("se_tap_ok.ogg"), from
// the main thread. What can't be played answers -1, which may be stopped like any other. Volumes
// are factors from 0 to 1 on top of those that the player has set.
class SoundManager {
public:
    // Effects lie a little below voices; music without a volume of its own plays at this one.
    static constexpr float STANDARD_VOLUME = 0.669f;

    enum RZSoundEngine : int { ENGINE_DEVICE = 0, ENGINE_KIT = 1 };

    // Until then everything is silent.
    static void initialize();
    // Goes over to the engine that was saved. The current one is ENGINE_KIT before the start.
    static void restart();
    static RZSoundEngine activeEngine();
    static int getCurrentEngine();
    static void saveSoundEngine(RZSoundEngine engine);

    static int playSE(const std::string& name, float volume = 1);
    // The sound of nearly every button.
    static int playTapSE() { return playSE("se_tap_ok.ogg"); }
    // Also while the same effect still plays.
    static int playOverlapSE(const std::string& name, float volume = 1);
    static int playLoopSE(const std::string& name, float volume = 1);
    static void stopSE(int id);
    static void setVolumeSE(int id, float volume);
    static void pauseSE(int id, bool isPaused);
    // Of the effects that play now.
    static void setVolumeAllSE(float volume);

    static int playVOICE(const std::string& name, float volume = 1);
    static void stopVOICE(int id) { stopSE(id); }
    static void setVolumeVOICE(int id, float volume) { setVolumeSE(id, volume); }
    // Of the voices that play now: for screens that don't know their ids.
    static void setVolumeAllVOICE(float volume);
    static void stopAllVoice();
    static void stopAllSeVoice();
    static void stopAll();

    // Music that plays already only takes the volume.
    static void playBGM(const std::string& name, float volume = STANDARD_VOLUME);
    static void fadeOutAndPlayBGM(const std::string& name, float volume = STANDARD_VOLUME,
                                  float step = 0.167f, float threshold = 0.1f);
    static void stopBGM();
    static void setVolumeBGM(float volume);
    // The music that was asked for last, also while music was off.
    static void replayBGM();
    // Lowers the music behind a voice or a movie.
    static void fadeVolumeBGM(bool isDeep);
    // Ends all sounds and lets their files go, before it returns.
    static void unbindAllWithBlock();

    // For when the game goes into the background, and when it comes back.
    static void stopSound();
    static void startSound();

    // What a screen sets for a while.
    static void setBaseVolumeBGM(float volume);
    static void setBaseVolumeSE(float volume);
    static void setBaseVolumeVOICE(float volume);
    static float getBaseVolumeBGM();
    static float getBaseVolumeSE();
    static float getBaseVolumeVOICE();
    // What the option screen's sliders set; at the start it comes from the stored settings.
    static void setMasterVolumeBGM(float volume);
    static void setMasterVolumeSE(float volume);
    static void setMasterVolumeVOICE(float volume);
    static float getUserConfigVolumeBGM();
    static float getUserConfigVolumeSE();
    static float getUserConfigVolumeVOICE();
};
