#include "battle/rules/Counters.h"
#include "battle/rules/Damage.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"

namespace Quest {

// These answer "no" or "unchanged" until the rules behind them are written.

EnemyChoice chooseAct(Battle&, Actor&, BehaviorTrigger) {
    return {};
}

Actor* chooseTarget(Battle&, Actor&) {
    return {};
}

bool hasDeathAct(const Actor&) {
    return {};
}

}  // namespace Quest
