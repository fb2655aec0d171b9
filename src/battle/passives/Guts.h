#pragma once

// Captains and ships who keep the party from falling.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// A blow would end the party: whether a captain or the ship prevents that. They do so once in each
// phase of the enemies.
bool saveByCaptain(Battle& battle, Actor& struck, Outcome& outcome);
// The same for a captain who can do it once in a battle, and whether this one still could.
bool standIn(Battle& battle, Actor& struck, Outcome& outcome);
bool canStandIn(const Battle& battle, const Actor& captain);
// A captain who has stood in for the party shows himself; each does so once in a battle.
void showWhoStoodIn(Battle& battle, Outcome& outcome);

}  // namespace Quest
