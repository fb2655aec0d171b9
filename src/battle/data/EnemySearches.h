#pragma once

#include "battle/data/EffectTypes.h"

namespace Quest {

// Among whom enemies search a target before they use an effect, as EffectInfo::search says it for
// allies.
extern const std::array<TargetSearch, EFFECT_COUNT> ENEMY_SEARCHES;

// Whom an enemy aims at before a skill that begins with the effect: whom it has aimed at last,
// somebody of the party, or itself.
enum class EnemyAim { Last, Party, Itself };
extern const std::array<EnemyAim, EFFECT_COUNT> ENEMY_AIMS;

}  // namespace Quest
