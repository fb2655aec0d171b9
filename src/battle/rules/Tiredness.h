#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct BattleField;

// Whether the character looks tired while it waits: little health, or something that it suffers
// from.
bool isTired(const BattleField& field, const Actor& actor);

// Lets all of a side but one look so for some turns, or no more.
struct ForcedTiredness {
    // None: both.
    Team side = Team::None;
    bool isTired = true;
    int turns = 0;
};
void forceTiredness(BattleField& field, const ForcedTiredness& forced, const Actor& except);
void countForcedTiredness(BattleField& field);

}  // namespace Quest
