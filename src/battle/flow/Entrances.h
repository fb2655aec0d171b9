#pragma once

#include "battle/actors/Actor.h"

namespace Quest {

class BattleRun;

// Puts an enemy that is in the battle on the screen, with its bar; it fades in.
void showEnemy(BattleRun& run, const engine::Ref<Actor>& enemy);

// One who could nearly beat the party with one blow is pointed out, and so is a raid's super boss.
void pointOutIfStrong(BattleRun& run, Actor& enemy);

}  // namespace Quest
