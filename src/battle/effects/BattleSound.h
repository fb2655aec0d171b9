#pragma once

#include <string>

#include "sound/SoundManager.h"

namespace Quest {

// The battle's effects lie below the music.
inline void playBattleSE(const std::string& name) {
    SoundManager::playSE(name, 0.5f);
}

}  // namespace Quest
