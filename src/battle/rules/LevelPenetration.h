#pragma once

namespace Quest {

struct Battle;

// At the battle's start: how far the hits pass the limit of damage in a turn, by how far the levels
// of the crew and its supporters were raised beyond the usual highest.
void setLevelPenetration(Battle& battle);

}  // namespace Quest
