#pragma once

#include <string>

#include "arenafight/state/FightEvent.h"

namespace arenafight {

class FightView;

// Somebody uses a skill: he, what it is called, and what goes on behind its effects.
void showCutIn(FightView& view, const FightEvent& event);
// The file of a character's own film for his super skill; empty for those who have none.
std::string findPortrait(int characterId);

}  // namespace arenafight
