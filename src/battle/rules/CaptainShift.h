#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Whoever has taken another form may hand the captaincy over to a member at a certain place, or
// have it back. The player is asked; nothing happens when it isn't possible.
void offerShift(const Battle& battle, Actor& changed, Outcome& outcome);
// The player has said yes.
void shiftCaptain(Battle& battle, Actor& changed, Outcome& outcome);

// Whether there is somebody to exchange him with, or an exchange to undo.
bool canShift(const Battle& battle, const Actor& changed);
// Whether this one's exchange is in force, so that it would be undone.
bool isShifted(const Battle& battle, const Actor& changed);

}  // namespace Quest
