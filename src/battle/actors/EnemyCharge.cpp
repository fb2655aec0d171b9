/*
 * Clears an enemy's chance slot and charging flag and sets its charge coefficient back to 1.
 */
#include "battle/actors/EnemyCharge.h"

#include "battle/actors/Actor.h"

namespace Quest {

void endEnemysCharge(Actor& enemy) {
    enemy.status.chanceSlot = Slot::Blank;
    enemy.status.hasChanceSlot = false;
    enemy.enemyAI.isCharging = false;
    enemy.enemyAI.chargeCoefficient = 1;
}

}  // namespace Quest
