#pragma once

namespace Quest {

struct Battle;

// The party's health has changed, or the most that it can be: conditions that ask for how long it
// has been so begin anew, and skills that answer it may do so again.
void healthChanged(Battle& battle);

}  // namespace Quest
