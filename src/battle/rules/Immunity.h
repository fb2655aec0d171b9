#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
struct SkillEffect;

// Whether the enemies are immune to the state that an effect gives, in one way or another.
bool areImmune(const BattleField& field, const Actor& user, const SkillEffect& effect,
               StateKind state);
// Whether the party's captains give it in spite of that.
bool overcomesImmunity(const Battle& battle, const Actor& user, const SkillEffect& effect,
                       StateKind state);
// Whether another form of the ailment is in force, which keeps this one out.
bool hasOtherForm(const BattleField& field, const SkillEffect& effect, StateKind state);
// Exceptions from an immunity name both forms of a poison alike.
StateKind exceptionFor(StateKind state);

}  // namespace Quest
