#pragma once

#include <string>

#include "arenafight/state/FightEvent.h"

namespace arenafight {

class FightView;

// What is shown over the whole fight at its turning points.
void showBeginning(FightView& view, const PerTeam<int>& powers);
void showOpeningEffects(FightView& view, const FightEvent& event);
// "before" is how many others enter above him.
void showEntry(FightView& view, const FightEvent& event, int before);
void showFallen(FightView& view, const FightEvent& event);
void showLastSeconds(FightView& view);
void showEnd(FightView& view);

}  // namespace arenafight
