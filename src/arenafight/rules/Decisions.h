#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// Fills a fighter's queue with all that he does in his turn.
void decide(FightState& fight, Fighter& fighter);
// Whom his skill could be used on, in up to five attempts.
FighterId findSkillTarget(FightState& fight, Fighter& fighter);

}  // namespace arenafight
