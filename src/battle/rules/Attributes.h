#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
struct Outcome;

// As files call it; empty for none.
const char* colourOf(Attribute attribute);

// 1: the first beats the second, -1: it is beaten. Heart and intellect both beat each other.
int relation(Attribute attribute, Attribute other);
// 2, 1 or 0.5 accordingly.
float attributeFactor(Attribute attribute, Attribute other);
// The one that beats it.
Attribute strongerThan(Attribute attribute);

// The same for two characters, with all that makes an attribute count for more, less or nothing.
int relation(const Battle& battle, const Actor& attacker, const Actor& target,
             Outcome* outcome = nullptr);
float attributeFactor(const Battle& battle, const Actor& attacker, const Actor& target,
                      Outcome* outcome = nullptr);
// An exceed skill has switched its attribute on.
bool isExceeding(const BattleField& field, const Actor& actor);
// Its attribute doesn't count.
bool isWithoutAttribute(const BattleField& field, const Actor& actor);
// It strikes the target where that is weak, by its attribute or its type.
bool strikesWeakness(const Battle& battle, const Actor& attacker, const Actor& target);

}  // namespace Quest
