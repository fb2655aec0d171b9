#pragma once

#include "battle/effects/Effect.h"
#include "battle/rules/Outcome.h"

namespace Quest {

// The number of a blow, over whoever took it.
class DamageNumber : public Effect {
public:
    DamageNumber(BattleRun& run, const Blow& blow);
};

}  // namespace Quest
