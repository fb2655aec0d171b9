#pragma once

#include <cstdint>

namespace Quest {

struct Battle;
struct Outcome;
struct PassiveEffect;
struct PassiveSkill;

// Reads all skills that work by themselves anew, as when characters have changed places or forms.
void setUpPassives(Battle& battle);
// All that depends on who stands in the party: its most health, and which slots are good ones.
void refreshBonuses(Battle& battle, Outcome& outcome);
// The same, and what comes once, as the battle begins.
void beginWithBonuses(Battle& battle, Outcome& outcome);
// A number within the effect's range: the same one for the whole battle, or for one turn of it,
// also after a resume.
int64_t drawnBonus(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                   int turn = 0);

}  // namespace Quest
