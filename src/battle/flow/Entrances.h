#pragma once

#include "battle/actors/Actor.h"

namespace Quest {

class BattleRun;

// Puts an enemy that is in the battle on the screen, with its bar; it fades in.
void showEnemy(BattleRun& run, const engine::Ref<Actor>& enemy);

}  // namespace Quest
