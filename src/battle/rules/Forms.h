#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Makes a character what its state says it is now: itself, another form, the other one of two
// characters, or somebody's toy. Its health stays.
void takeForm(Battle& battle, Actor& actor, Outcome& outcome);

// One of two characters in one place gives way to the other, until he comes back.
void swapCharacter(Battle& battle, Actor& actor, Outcome& outcome);

// A turn has passed for all who have changed; those whose time is up are themselves again.
void countDownForms(Battle& battle, Outcome& outcome);
// The party begins anew, as itself; nothing comes of the forms that end.
void endForms(Battle& battle, Outcome& outcome);

}  // namespace Quest
