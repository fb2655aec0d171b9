#pragma once

#include <string>

namespace Quest {

class BattleRun;

// Allies who strike together hit the enemies' "front", "back" or "all" at once.
void showCooperationHit(BattleRun& run, const std::string& location);

}  // namespace Quest
