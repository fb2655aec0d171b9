#pragma once

namespace Quest {

class Actor;
struct BattleField;

// Whether the character looks tired while it waits: little health, or something that it suffers
// from.
bool isTired(const BattleField& field, const Actor& actor);

}  // namespace Quest
