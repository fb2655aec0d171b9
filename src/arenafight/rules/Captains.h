#pragma once

#include "arenafight/state/FightState.h"

// The captains of a grand party, who stand nowhere and act only by their skills.
namespace arenafight {

// The player wishes it, for the opponent a rule decides. Draws from the chance, also in vain.
void reserveCaptainSkill(FightState& fight, Team team);
// His turn has come.
void decideCaptain(FightState& fight, Fighter& captain);
// A tick without a turn.
void passCaptain(FightState& fight, Fighter& captain);
void endCaptainSkill(FightState& fight, Team team);

}  // namespace arenafight
