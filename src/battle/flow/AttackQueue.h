#pragma once

namespace Quest {

struct Battle;

// Lets the next tapped ally go, once the others are out of the way. False when none waits.
bool releaseNextAttack(Battle& battle);
// Those who strike come to an end as soon as they can.
void cutAttacksShort(Battle& battle);

}  // namespace Quest
