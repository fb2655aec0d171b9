#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct Battle;
struct BattleField;
struct Criteria;
struct Outcome;
struct SkillEffect;

// Its types, with those that a state has given it.
CharacterType typeInForce(const BattleField& field, const Actor& actor);
CharacterType subTypeInForce(const BattleField& field, const Actor& actor);

// Whether it stands at one of the places, pairs of column and row.
bool standsAt(const std::vector<int>& positions, const Actor& actor);
// Whether what a user does touches a character. Without a user nobody is meant as himself.
bool matches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* user = nullptr);
// The same for a skill that works by itself: it may leave some out, and without any restriction it
// touches everybody.
bool reaches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* owner);
// Whether a state touches it; whether the state is in force is another question.
bool affects(const BattleField& field, const AbnormalState& state, const Actor& actor);
// Both: it is in force and touches the character. What has no attribute passes those that are meant
// for certain ones.
bool isUnder(const BattleField& field, const Actor& actor, StateKind kind,
             bool hasAttribute = true);
// Whether an enemy suffers from it, also by what enemies keep themselves.
bool suffersFrom(const BattleField& field, const Actor& enemy, StateKind kind);
// What the state is worth for the character, by whether its type and attribute match.
double coefficientFor(const BattleField& field, const AbnormalState& state, const Actor& actor);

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
// Before a tap or skill: whether the party has all the good states that it may have.
void noteBuffLimit(Battle& battle);

}  // namespace Quest
