#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;

// Somebody whom another one carries for some turns. Nobody taps him: he strikes after his carrier,
// at the best moment.

// Whether somebody carries him, or carries who does. Toys can carry others.
bool isCarriedBy(const Battle& battle, const Actor& toy, const Actor& carrier);
void becomeToy(Battle& battle, Actor& toy, const Actor& carrier, const SkillEffect& effect,
               Outcome& outcome);
// Nobody carries it any more.
void freeToy(Battle& battle, Actor& toy);
// What it is isn't kept with the battle, but the skill that has made it a toy. When its carrier has
// another one by now, it stays mute at least.
void restoreToy(Battle& battle, Actor& toy);
bool isToyKnown(const Battle& battle, const Actor& toy);
// Whether the ally, or a toy that it carries, has the skill for the turn's last tap.
bool mayEndTurn(const Battle& battle, const Actor& ally);
// Who carries the toy, and the first toy that somebody carries; null without one. The partner's
// characters carry their own.
const Actor* carrierOf(const Battle& battle, const Actor& toy);
const Actor* toyOf(const Battle& battle, const Actor& carrier);
// The number in the names of a toy's pictures: that of who has made it, also when another one of a
// pair carries it by now. 0: it is no toy.
int toyMakerOf(const Battle& battle, const Actor& actor);
// Whose toy is itself again when the turn ends; null without one.
Actor* carrierOfFreed(Battle& battle);
// Whether it is a toy whose carrier was tapped.
bool strikesAlong(const Battle& battle, const Actor& ally);
// Who strikes next, now that his carrier was tapped; null when all have.
Actor* nextToy(Battle& battle);

}  // namespace Quest
