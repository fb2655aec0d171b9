#pragma once

#include <cstdint>

#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;

// Which state an effect gives now: none where somebody is immune or no more good ones may come.
StateKind stateOf(const Battle& battle, const Actor& user, const SkillEffect& effect);
// Whether the state can be given to the character, or a new one takes the place of the old.
bool canSetState(const Battle& battle, const Actor& user, const SkillEffect& effect,
                 const Actor& target);
// Whether it was set. Those of special actions are named by who sets them.
bool setState(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome);
bool setState(Battle& battle, Actor& user, const SkillEffect& effect, StateKind kind,
              Outcome& outcome);
// Resistances to a type or attribute, in percent, add up; each part has turns of its own. Above 0
// they protect the enemies.
bool addResistance(Battle& battle, const Actor& user, const SkillEffect& effect, StateKind kind,
                   int64_t percent, Outcome& outcome);
// With these the skills of captains are to be weighed anew.
bool changesBonuses(StateKind state);
// Before a tap or skill: whether the party has all the good states that it may have.
void noteBuffLimit(Battle& battle);

}  // namespace Quest
