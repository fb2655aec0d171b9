/*
 * Each call goes to notBuilt, and the two that play something answer -1 to their caller.
 */
#include "ui/sound/SoundManager.h"

#include "framework/core/Log.h"

int SoundManager::playSE(const std::string&, float) {
    notBuilt("sound");
    return -1;
}

int SoundManager::playVOICE(const std::string&, float) {
    notBuilt("sound");
    return -1;
}

void SoundManager::stopAllVoice() {
    notBuilt("sound");
}
