#pragma once

#include <cstdint>

#include "battle/rules/Outcome.h"
#include "battle/special/SpecialConditions.h"

namespace Quest {

struct Battle;

// Whether its owner can use it now.
bool isSpecialReady(const Battle& battle, const Actor& owner, Special special);

// What it would do with the tap that its owner has got.
std::vector<SkillEffect> specialEffects(const Actor& owner, Special special);
// All that the skill does. The attacker is who strikes; of a super cooperation it may be another
// than its owner.
void useSpecial(Battle& battle, Actor& owner, Actor& attacker, Special special, Outcome& outcome);

// Nothing of them is left for the next turn.
void forgetSpecials(Battle& battle);

}  // namespace Quest
