#pragma once

#include "engine/Geometry.h"

namespace Quest {

class Actor;
class BattleRun;

// What a beaten enemy leaves lies there for a moment and flies to the menu. The party has it
// already. Who runs away or fades leaves it sooner, and for longer.
void showDrops(BattleRun& run, const Actor& enemy, const engine::Point& place,
               bool hasFled = false);

}  // namespace Quest
