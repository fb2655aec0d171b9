#pragma once

#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;

// Who of the team is to be struck next, or null when nobody is left. Enemies are searched as the
// player has aimed last: himself, then the foremost is next, or not at all, then the weakest.
Actor* searchTarget(Battle& battle, Team team, const std::vector<const Actor*>& excluded = {});
// The attacker's target; another one where it has fallen.
Actor* aimAnew(Battle& battle, Actor& attacker);

// Nobody is left to be struck, or to strike.
bool isStrikeVain(const Battle& battle);

// Names a place in a formation, as states and saves do.
int cellOf(const Actor& actor);
// The enemy that draws all attacks to itself, or null.
Actor* lockedTarget(Battle& battle);
// What strikes several enemies begins with those that the player's cursor marks.
void putMarkedFirst(const Battle& battle, std::vector<Actor*>& enemies);
// All of them, in this order.
std::vector<Actor*> enemiesByMark(Battle& battle);
// Puts the player's cursor on an enemy and, while more than two stand, on a second one. Without an
// enemy it searches one.
void moveCursor(Battle& battle, Actor* enemy);
// Moves it when what it points at has fallen, or another enemy draws the attacks.
void keepCursor(Battle& battle);
// The player touches an enemy: it becomes his target or, if it was his choice, is no longer.
// Whether that changes anything.
bool touchTarget(Battle& battle, Actor& enemy);

}  // namespace Quest
