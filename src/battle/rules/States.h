#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct BattleField;
struct Criteria;

// Its types, with those that a state has given it.
CharacterType typeInForce(const BattleField& field, const Actor& actor);
CharacterType subTypeInForce(const BattleField& field, const Actor& actor);

// Whether what a user does touches a character. Without a user nobody is meant as himself.
bool matches(const BattleField& field, const Criteria& criteria, const Actor& actor,
             const Actor* user = nullptr);
// Whether a state touches it; whether the state is in force is another question.
bool affects(const BattleField& field, const AbnormalState& state, const Actor& actor);

}  // namespace Quest
