#pragma once

#include "fight/state/FightState.h"

namespace arena {

// Who has won by the rule of the stage, if anybody has.
std::optional<Team> verdict(const FightState& fight, bool isTimeUp);

}  // namespace arena
