#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;

// Somebody whom another one carries for some turns. Nobody taps him: he strikes after his carrier,
// at the best moment.

void becomeToy(Battle& battle, Actor& toy, const Actor& carrier, const SkillEffect& effect,
               Outcome& outcome);
// Nobody carries it any more.
void freeToy(Battle& battle, Actor& toy);
// What it is isn't kept with the battle, but the skill that has made it a toy. False where that has
// gone.
bool restoreToy(Battle& battle, Actor& toy);
// Whose toy is itself again when the turn ends; null without one.
Actor* carrierOfFreed(Battle& battle);
// Who strikes next, now that his carrier was tapped; null when all have.
Actor* nextToy(Battle& battle);

}  // namespace Quest
