#pragma once

#include <cstdint>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;

// Tasks within a quest, such as to fell somebody by a skill. What happens is counted for those that
// ask for it; they are judged when the quest is won.

void countMissionTap(Battle& battle, Timing timing);
void countMissionAttack(Battle& battle, const Actor& target, int64_t damage);
// All attacks of the party's turn are over.
void countMissionTurn(Battle& battle);
// Enemies may be under new states.
void countMissionStates(Battle& battle);
// An ally's skill has beaten the enemy.
void countMissionFall(Battle& battle, const Actor& enemy, const Actor& user);
// How the slots of the party lie.
void countMissionSlots(Battle& battle);
void judgeMissions(Battle& battle);

}  // namespace Quest
