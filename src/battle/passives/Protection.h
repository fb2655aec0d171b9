#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// An enemy strikes an ally, and captains have softened it. A protection against one attack is for
// its first enemy, until he is done; who uses a skill takes it over. Those that don't last are seen
// on whom they protect.
void tieProtection(Battle& battle, Actor& enemy, Actor& ally, bool isSkill, Outcome& outcome);
// It is there for anybody again.
void freeProtection(Battle& battle);

}  // namespace Quest
