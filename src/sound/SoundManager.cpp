/*
 * Passes the game's sound calls on to one SoundPlayer, which initialize() creates for the saved
 * engine. On the way a call is checked against the player's switches and its name gets the
 * engine's ending. Volumes take a second path: base and master factors are kept here and go to the
 * mixer as one gain for each kind, apart from the volume of a single sound. Without a player the
 * calls that play answer -1 or do nothing, while the volume setters still reach the mixer.
 */
#include "sound/SoundManager.h"

#include <memory>

#include "db/models/user/PlayerOptions.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserConfigModel.h"
#include "kits/audio/AudioOutput.h"
#include "kits/audio/Mixer.h"
#include "sound/DeviceSoundPlayer.h"
#include "sound/KitSoundPlayer.h"
#include "sound/MovieMusic.h"
#include "sound/SoundFiles.h"

using kits::Mixer;

namespace {

struct Volumes {
    float base = 1;
    float master = 1;
};

std::unique_ptr<SoundPlayer> g_player;
SoundManager::RZSoundEngine g_engine = SoundManager::ENGINE_KIT;
Volumes g_music;
Volumes g_effects;
Volumes g_voices;

void applyVolumes() {
    Mixer& mixer = Mixer::instance();
    mixer.setKindGain(Mixer::Music, g_music.master);
    // With a master of 0.7 and a base of 1, effects get 0.7 * 1 * 0.669, about 0.468, where voices
    // would get 0.7. The base of music is left out of its gain and counts in fadeVolumeBGM()
    // instead.
    mixer.setKindGain(Mixer::Effects,
                      g_effects.master * g_effects.base * SoundManager::STANDARD_VOLUME);
    mixer.setKindGain(Mixer::Voices, g_voices.master * g_voices.base);
}

void setVolume(float& volume, float value) {
    volume = value;
    applyVolumes();
}

int playEffect(const std::string& name, const EffectUse& use) {
    // The kind picks the switch: the sound of a movie is played as an effect but obeys the one for
    // music.
    const bool isOn =
        use.kind == Mixer::Music ? PlayerOptions::isMusicOn() : PlayerOptions::areEffectsOn();
    return g_player && isOn ? g_player->playEffect(SoundFiles::nameOf(name), use) : -1;
}

float storedVolume(const char* key, int fallback) {
    // Settings are stored in tenths: 7 becomes 0.7, and the fallback of 10 for voices becomes 1.
    return static_cast<float>(UserConfigModel::loadSettingValue(key, fallback)) / 10;
}

}  // namespace

void SoundManager::initialize() {
    // A second call changes nothing, neither the volumes nor the engine; restart() has to drop the
    // player first to get past this.
    if (g_player) {
        return;
    }
    g_music = {1, getUserConfigVolumeBGM()};
    g_effects = {1, getUserConfigVolumeSE()};
    g_voices = {1, getUserConfigVolumeVOICE()};
    applyVolumes();
    // Any saved value other than ENGINE_KIT means the device engine. This is settled before the
    // player exists, since SoundFiles takes the ending of file names from it.
    g_engine = getCurrentEngine() == ENGINE_KIT ? ENGINE_KIT : ENGINE_DEVICE;
    if (g_engine == ENGINE_KIT) {
        g_player = std::make_unique<KitSoundPlayer>();
    } else {
        g_player = std::make_unique<DeviceSoundPlayer>();
    }
    // Music fades on a thread of its own, which reads files: it ends before what they are read by.
    static const struct AtExit {
        // Being a local static, this is built once, on the first start, and a restart adds no
        // second one. It is destroyed before the statics that were complete by then, so the player
        // can still use those while it ends.
        ~AtExit() { g_player = nullptr; }
    } atExit;
}

void SoundManager::restart() {
    // The old player is gone before the new one is made, so the two never exist together.
    // initialize() also reads the stored volumes again and sets the base volumes back to 1.
    g_player = nullptr;
    initialize();
}

SoundManager::RZSoundEngine SoundManager::activeEngine() {
    return g_engine;
}

int SoundManager::getCurrentEngine() {
    // This is the saved choice. It can differ from activeEngine() between saveSoundEngine() and
    // the next restart().
    return UserConditionModel::getCurrentSoundEngine();
}

void SoundManager::saveSoundEngine(RZSoundEngine engine) {
    UserConditionModel::saveCurrentSoundEngine(engine);
}

// ---- effects and voices -------------------------------------------------------------------------

int SoundManager::playSE(const std::string& name, float volume) {
    return playEffect(name, {.volume = volume});
}

int SoundManager::playOverlapSE(const std::string& name, float volume) {
    return playEffect(name, {.volume = volume, .mayOverlap = true});
}

int SoundManager::playLoopSE(const std::string& name, float volume) {
    return playEffect(name, {.volume = volume, .isLooping = true});
}

int playMovieMusic(const std::string& name, float volume) {
    // Because its kind is Music, stopAllSeVoice() and setVolumeAllSE() don't ask for this sound;
    // the id returned here is the way to reach it.
    return playEffect(name, {.volume = volume, .kind = Mixer::Music});
}

void SoundManager::stopSE(int id) {
    // An id of -1, from a sound that couldn't be played, ends here, so callers needn't check what
    // they got.
    if (g_player && id >= 0) {
        g_player->stop(id);
    }
}

void SoundManager::setVolumeSE(int id, float volume) {
    if (g_player && id >= 0) {
        g_player->setVolume(id, volume);
    }
}

void SoundManager::pauseSE(int id, bool isPaused) {
    if (g_player && id >= 0) {
        g_player->setPaused(id, isPaused);
    }
}

void SoundManager::setVolumeAllSE(float volume) {
    if (g_player) {
        g_player->setVolumeOfKind(Mixer::Effects, volume);
    }
}

int SoundManager::playVOICE(const std::string& name, float volume) {
    return g_player && PlayerOptions::areVoicesOn()
               ? g_player->playVoice(SoundFiles::nameOf(name), volume)
               : -1;
}

void SoundManager::setVolumeAllVOICE(float volume) {
    if (g_player) {
        g_player->setVolumeOfKind(Mixer::Voices, volume);
    }
}

void SoundManager::stopAllVoice() {
    if (g_player) {
        g_player->stopKind(Mixer::Voices);
    }
}

void SoundManager::stopAllSeVoice() {
    if (g_player) {
        g_player->stopKind(Mixer::Effects);
        g_player->stopKind(Mixer::Voices);
    }
}

void SoundManager::stopAll() {
    stopBGM();
    stopAllSeVoice();
}

// ---- music --------------------------------------------------------------------------------------

void SoundManager::playBGM(const std::string& name, float volume) {
    if (g_player && PlayerOptions::isMusicOn()) {
        g_player->playMusic(SoundFiles::nameOf(name), volume);
    } else if (g_player) {
        // While music is off the name is still kept, so that replayBGM() can start it once the
        // switch is on again.
        g_player->rememberMusic(SoundFiles::nameOf(name));
    }
}

void SoundManager::fadeOutAndPlayBGM(const std::string& name, float volume, float step,
                                     float threshold) {
    if (g_player && PlayerOptions::isMusicOn()) {
        g_player->fadeToMusic(SoundFiles::nameOf(name), volume, step, threshold);
    } else if (g_player) {
        g_player->rememberMusic(SoundFiles::nameOf(name));
    }
}

void SoundManager::stopBGM() {
    if (g_player) {
        g_player->stopMusic();
    }
}

void SoundManager::setVolumeBGM(float volume) {
    if (g_player) {
        g_player->setMusicVolume(volume);
    }
}

void SoundManager::replayBGM() {
    if (g_player && PlayerOptions::isMusicOn()) {
        g_player->replayMusic();
    }
}

void SoundManager::fadeVolumeBGM(bool isDeep) {
    // With a base of 1 the music goes to about 0.134 when deep and 0.335 otherwise. The result is
    // absolute, so calling this twice doesn't lower it further; setVolumeBGM() brings the music
    // back up.
    setVolumeBGM(g_music.base * STANDARD_VOLUME * (isDeep ? 0.2f : 0.5f));
}

void SoundManager::unbindAllWithBlock() {
    if (g_player) {
        g_player->releaseAll();
    }
}

void SoundManager::stopSound() {
    // This holds the audio output itself rather than single sounds, so it needs no player and
    // leaves the pauses set by pauseSE() as they are.
    kits::AudioOutput::setPaused(true);
}

void SoundManager::startSound() {
    kits::AudioOutput::setPaused(false);
}

// ---- volumes ------------------------------------------------------------------------------------

void SoundManager::setBaseVolumeBGM(float volume) {
    setVolume(g_music.base, volume);
}

void SoundManager::setBaseVolumeSE(float volume) {
    setVolume(g_effects.base, volume);
}

void SoundManager::setBaseVolumeVOICE(float volume) {
    setVolume(g_voices.base, volume);
}

float SoundManager::getBaseVolumeBGM() {
    return g_music.base;
}

float SoundManager::getBaseVolumeSE() {
    return g_effects.base;
}

float SoundManager::getBaseVolumeVOICE() {
    return g_voices.base;
}

void SoundManager::setMasterVolumeBGM(float volume) {
    setVolume(g_music.master, volume);
}

void SoundManager::setMasterVolumeSE(float volume) {
    setVolume(g_effects.master, volume);
}

void SoundManager::setMasterVolumeVOICE(float volume) {
    setVolume(g_voices.master, volume);
}

float SoundManager::getUserConfigVolumeBGM() {
    return storedVolume("user_config_bgm_volume", 7);
}

float SoundManager::getUserConfigVolumeSE() {
    return storedVolume("user_config_se_volume", 7);
}

float SoundManager::getUserConfigVolumeVOICE() {
    return storedVolume("user_config_voice_volume", 10);
}
