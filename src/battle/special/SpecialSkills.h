#pragma once

#include <cstdint>

#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;

// Skills that act with the attack of their owner: with the turn's last tap, with a series of
// strikes, or with one that several join. They have conditions, effects and values in common.
enum class Special { LastTap, Rush, SuperCooperation };

// Whether its owner can use it now.
bool isSpecialReady(const Battle& battle, const Actor& owner, Special special);

// All that the skill does. The attacker is who strikes; of a super cooperation it may be another
// than its owner.
void useSpecial(Battle& battle, Actor& owner, Actor& attacker, Special special, Outcome& outcome);

// Nothing of them is left for the next turn.
void forgetSpecials(Battle& battle);

}  // namespace Quest
