#pragma once

#include <vector>

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
struct ExceedNeeds;
struct PassiveCondition;
struct PassiveEffect;

// Whether the conditions of a skill that works by itself hold for its owner; the ship has none.
bool conditionsHold(const Battle& battle, const PassiveEffect& effect, const Actor* owner);
bool conditionHolds(const Battle& battle, const PassiveCondition& condition, const Actor* owner);

// Whether exceed skills have switched on what is needed; "otherwise" when nothing is.
bool areMet(const Battle& battle, const ExceedNeeds& needs, bool otherwise);

// Of the party with its supporters; a friend's supporter costs nothing. The deck keeps what it was
// as the battle began, and conditions go by that.
int totalCost(const BattleField& field, bool withFriend);

// The members on the field that an effect counts.
int countedMembers(const BattleField& field, const PassiveEffect& effect);
// Whether one of these skills was used in the turn.
bool hasUsedOneOf(const BattleField& field, const std::vector<int>& skills);

// Counts for how many turns the party's health has been as conditions ask: with each turn, and
// with each change of its health, which may begin a count anew.
void countHealthTurns(Battle& battle, bool isNewTurn);

}  // namespace Quest
