#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Whether the captain can hand his place over now: to this member, or to anybody.
bool canExchangeCaptain(const Battle& battle, const Actor& member);
bool canExchangeCaptain(const Battle& battle);

// The member becomes captain, and both change places.
void exchangeCaptain(Battle& battle, Actor& member, Outcome& outcome);
// The first captain is captain again.
void returnCaptain(Battle& battle, Outcome& outcome);
// What a save doesn't hold: whose chips have changed places, and who leads with which skill.
void resumeExchange(Battle& battle);

}  // namespace Quest
