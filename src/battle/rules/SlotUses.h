#pragma once

#include <cstdint>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct Tap;

// Those that allies hold until the turn's end, when they explode.
enum BombSize { BOMB = 1, MEGA_BOMB = 2 };

// The slot that an ally holds; blank while it has no effect.
Slot slotOn(const Actor& ally);
// The one whose meal or bomb the attack of a tap brings out.
Slot slotOfAttack(const Actor& ally, const Tap& tap);

// What the slot of an ally does when it is tapped, begins its attack and has ended it. How the next
// tap was timed decides what it brings: meat is lost by a perfect one, a bomb by any other.
void slotTapped(Battle& battle, Actor& ally, Outcome& outcome);
void slotBegins(Battle& battle, Actor& ally, Outcome& outcome);
void slotEnds(Battle& battle, Actor& ally, const Tap& tap, Outcome& outcome);
// What a perfect tap costs a party that burns, once the attack is over.
void burnByTap(Battle& battle, Actor& ally, Timing timing, Outcome& outcome);
// What the meat that an attack has brought out will heal, if nobody loses it.
int64_t healingAhead(const Battle& battle, const Actor& ally, const Tap& tap);

}  // namespace Quest
