#pragma once

#include <string>

#include "sound/SoundManager.h"

namespace Quest {

struct Battle;

// The battle's effects lie below the music.
inline void playBattleSE(const std::string& name) {
    SoundManager::playSE(name, 0.5f);
}

// The quest's own, or that of its bosses.
void playBattleMusic(const Battle& battle);

}  // namespace Quest
