#pragma once

#include "arenafight/data/Effect.h"
#include "arenafight/state/FightEvent.h"

namespace arenafight {

class FightView;

// An effect of a skill or an act on all whom it touches, and over the ground that it reaches.
void showHits(FightView& view, FighterId user, const Effect& effect, const FighterList& targets);
void showHealingOverTime(FightView& view, FighterId id, int delay = 0);
// A raise, shield or the like that begins by itself.
void showRaise(FightView& view, const FightEvent& raise);
// Somebody resisted or avoided an effect of this kind.
void showResistance(FightView& view, FighterId id, int kind);
void showAvoidance(FightView& view, FighterId id, int kind);

}  // namespace arenafight
