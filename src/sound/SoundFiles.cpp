/*
 * Swaps the last four characters of a sound's name for the active engine's ending, so
 * "se_tap_ok.ogg" becomes "se_tap_ok.awb" under ENGINE_KIT, and looks that file up in storage.
 */
#include "sound/SoundFiles.h"

#include "framework/core/LTStorage.h"
#include "sound/SoundManager.h"

std::string SoundFiles::nameOf(const std::string& sound) {
    constexpr size_t kEnding = 4;
    return sound.substr(0, sound.size() < kEnding ? sound.size() : sound.size() - kEnding) +
           (SoundManager::activeEngine() == SoundManager::ENGINE_KIT ? ".awb" : ".ogg");
}

bool SoundFiles::exists(const std::string& sound) {
    return lussetBase::LTStorage::exists(nameOf(sound), lussetBase::STORAGE_TEST) >= 0;
}
