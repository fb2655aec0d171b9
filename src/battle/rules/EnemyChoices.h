#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/EnemyActs.h"

namespace Quest {

class Actor;
struct Battle;

// What an enemy does next of its own accord. The same seed gives the same choice.
struct EnemyChoice {
    // Null: nothing but its attack, if that is due.
    const EnemyAct* act = nullptr;
    int behaviour = -1;
    // The act takes the place of the attack.
    bool endsTurn = false;
};
EnemyChoice chooseAct(Battle& battle, Actor& enemy, BehaviorTrigger trigger);
// Whom it attacks; null when nobody is left.
Actor* chooseTarget(Battle& battle, Actor& enemy);
// Whether it still has something to do when it dies.
bool hasDeathAct(const Actor& enemy);

}  // namespace Quest
