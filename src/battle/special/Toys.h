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
// Who strikes next, now that his carrier was tapped; null when all have.
Actor* nextToy(Battle& battle);

}  // namespace Quest
