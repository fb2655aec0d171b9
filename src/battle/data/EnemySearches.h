#pragma once

#include "battle/data/EffectTypes.h"

namespace Quest {

// Among whom enemies search a target before they use an effect, as EffectInfo::search says it for
// allies.
extern const std::array<TargetSearch, EFFECT_COUNT> ENEMY_SEARCHES;

}  // namespace Quest
