#pragma once

#include <cstdint>

// Captains and ships who keep the party from falling.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// What a blow that would end the party still does.
int64_t afterCaptainsGuts(Battle& battle, int64_t damage, Actor& attacker, Outcome& outcome);
// A captain who has stood in for the party shows himself; each does so once in a battle.
void showWhoStoodIn(Battle& battle, Outcome& outcome);

}  // namespace Quest
