#pragma once

#include <vector>

#include "battle/special/SpecialSkills.h"

namespace Quest {

class BattleRun;

// What a special skill has given, one mark after the other over whoever has got it. Those of a
// second one stand below.
void showSpecialMarks(BattleRun& run, Actor& user, const std::vector<SpecialGain>& gains,
                      bool isSecond = false);

}  // namespace Quest
