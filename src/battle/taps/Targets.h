#pragma once

#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;

// Who of the team is to be struck next, or null when nobody is left.
Actor* searchTarget(Battle& battle, Team team, const std::vector<const Actor*>& excluded = {});
// The attacker's target; another one where it has fallen.
Actor* aimAnew(Battle& battle, Actor& attacker);

// Puts the player's cursor on an enemy and, while more than two stand, on a second one. Without an
// enemy it searches one.
void moveCursor(Battle& battle, Actor* enemy);

}  // namespace Quest
