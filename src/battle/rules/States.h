#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct BattleField;
struct Criteria;
struct SkillEffect;

// A state can make a slot a bad one for somebody.
bool isDisfavoured(const BattleField& field, const Actor& actor, Slot slot);
// Whether codes name the slot for the character; the one that beats its attribute stands for these,
// too.
bool namesSlot(const BattleField& field, const std::vector<int>& codes, Slot slot,
               const Actor& actor);

// Its types, with those that a state has given it.
CharacterType typeInForce(const BattleField& field, const Actor& actor);
CharacterType subTypeInForce(const BattleField& field, const Actor& actor);
// Whether one of them is listed.
bool isOfType(const BattleField& field, const Actor& actor, const std::vector<int>& types);

// Whether it stands at one of the places, pairs of column and row.
bool standsAt(std::span<const int> positions, const Actor& actor);
// The places of these, as the "positions" of an effect name them. An empty list would mean
// everybody, so nobody is a place where nobody stands.
std::string positionsOf(const std::vector<const Actor*>& actors);
// Whether what a user does touches a character. Without a user nobody is meant as himself.
bool matches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* user = nullptr);
// Whether an effect is for the target; one whose strength goes by kinds is for all who get any.
bool isMeant(const BattleField& field, const SkillEffect& effect, const Actor& target,
             const Actor& user);
// The same for a skill that works by itself: it may leave some out, and without any restriction it
// touches everybody.
bool reaches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* owner);
// Whether the criteria leave the character out, whatever else they say about him.
bool leavesOut(const BattleField& field, const Criteria& criteria, const Actor& actor);
// Whether a state touches it; whether the state is in force is another question.
bool affects(const BattleField& field, const AbnormalState& state, const Actor& actor);
// Whether the state is in force and touches the character. What has no attribute passes states that
// are for certain ones.
bool isUnder(const BattleField& field, const Actor& actor, StateKind kind,
             bool hasAttribute = true);
// Whether an enemy suffers from it, also by what enemies keep themselves.
bool suffersFrom(const BattleField& field, const Actor& enemy, StateKind kind);
// What the state is worth for the character, by whether its type and attribute match.
double coefficientFor(const BattleField& field, const AbnormalState& state, const Actor& actor);

}  // namespace Quest
