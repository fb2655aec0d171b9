#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// An enemy strikes an ally, and captains have softened it. A protection against one attack is for
// its first enemy, until he is done; who uses a skill takes it over. Those that don't last are seen
// on whom they protect.
void tieProtection(Battle& battle, Actor& enemy, Actor& ally, bool isSkill, Outcome& outcome);
// The enemy is done: the protection is there for the next one again.
void freeProtection(Battle& battle);

}  // namespace Quest
