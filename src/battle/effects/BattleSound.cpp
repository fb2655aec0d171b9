/*
 * Starts the boss music in a boss wave and the normal music otherwise, also without a wave; an
 * empty name changes nothing.
 */
#include "battle/effects/BattleSound.h"

#include "battle/actors/Battle.h"

namespace Quest {

void playBattleMusic(const Battle& battle) {
    const Wave* wave = battle.wave();
    const QuestSounds& sounds = battle.quest.sounds;
    const std::string& name = wave && wave->isBoss ? sounds.boss : sounds.normal;
    if (!name.empty()) {
        SoundManager::fadeOutAndPlayBGM(name);
    }
}

}  // namespace Quest
