#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// Reads all skills that work by themselves anew, as when characters have changed places or forms.
void setUpPassives(Battle& battle);
// All that depends on who stands in the party: its most health, and which slots are good ones.
void refreshBonuses(Battle& battle, Outcome& outcome);
// The same, and what comes once, as the battle begins.
void beginWithBonuses(Battle& battle, Outcome& outcome);

}  // namespace Quest
