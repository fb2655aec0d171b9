#pragma once

#include "engine/Geometry.h"

namespace Quest {

class Actor;
class BattleRun;

// What a beaten enemy leaves lies there for a moment and flies to the menu. The party has it
// already.
void showDrops(BattleRun& run, const Actor& enemy, const engine::Point& place);

}  // namespace Quest
