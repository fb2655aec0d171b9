#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// Who has won by the rule of the stage, if anybody has.
std::optional<Team> verdict(const FightState& fight, bool isTimeUp);

}  // namespace arenafight
