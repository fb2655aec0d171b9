#pragma once

#include <string>

#include "arenafight/state/FightEvent.h"

namespace arenafight {

class FightView;

// Somebody uses a skill: he, what it is called, and what goes on behind its effects.
void showCutIn(FightView& view, const FightEvent& event);
// Only some have one for their super skill; without it they are silent. Empty for none.
std::string findPortrait(int characterId);

}  // namespace arenafight
