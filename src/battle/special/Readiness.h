#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// Judges anew which exceed skills, last taps, rushes and super cooperations can be used. Asked for
// whenever something has changed that one of them may depend on.
void refreshReadiness(Battle& battle, Outcome& outcome);
// Forgets who was tapped for a cooperation, and works out who can begin one.
void replanCooperation(Battle& battle);

}  // namespace Quest
