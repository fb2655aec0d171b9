#pragma once

#include "battle/data/PassiveEffects.h"

// What the skills of members, potential skills and those of supporters do.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Whether it has the skill and the skill works now.
bool has(const Battle& battle, const Actor& actor, MemberEffect type);
bool has(const Battle& battle, const Actor& actor, PotentialEffect type);
// Whether it has the skill at all, even if that is held back or waits for something.
bool owns(const Actor& actor, PotentialEffect type);
// Its attacks pass through barriers.
bool passesBarriers(const Battle& battle, const Actor& actor, Outcome* outcome = nullptr);
// By how much its skill charges in a turn.
int chargeStep(const Battle& battle, const Actor& actor, Outcome& outcome);

// Reads the skills anew; see setUpPassives().
void setUpMembers(Battle& battle);

}  // namespace Quest
