#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct Tap;

// What the slot of an ally does when it is tapped, begins its attack and has ended it. How the next
// tap was timed decides what it brings: meat is lost by a perfect one, a bomb by any other.
void slotTapped(Battle& battle, Actor& ally, Outcome& outcome);
void slotBegins(Battle& battle, Actor& ally, Outcome& outcome);
void slotEnds(Battle& battle, Actor& ally, const Tap& tap, Outcome& outcome);

}  // namespace Quest
