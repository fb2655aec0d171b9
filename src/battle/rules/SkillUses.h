#pragma once

#include "battle/rules/Outcome.h"

namespace Quest {

class Actor;
struct Battle;

// A skill has taken effect that began by itself, as a wave opened or because a captain has taken an
// occasion: that costs nothing, and nobody answers it.
void bookOwnAccord(Battle& battle, Actor& user, Outcome& outcome);
// What a character's skill has saved up is gone: damage, healing, slots, charge and a state.
void forgetSavings(Actor& user);
// A skill begins, and from now on charges anew: also by what it does itself.
void spendCharge(Actor& user);
// It has taken effect: its use counts.
void bookSkill(Battle& battle, Actor& user, SkillKind kind, Outcome& outcome);

}  // namespace Quest
