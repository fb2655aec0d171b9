#pragma once

#include "battle/skills/EffectRun.h"

namespace Quest {

// What an effect does for a side; null when that side can't use it.
EffectHandler handlerOf(EffectType type, Team side);

}  // namespace Quest
