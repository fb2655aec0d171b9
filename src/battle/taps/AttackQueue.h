#pragma once

namespace Quest {

class Actor;
struct Battle;

// Lets the next tapped ally go, once the others are out of the way. False when none waits.
bool releaseNextAttack(Battle& battle);
// He has struck, or never will: whoever waits behind him goes on.
void leaveQueue(Battle& battle, const Actor& attacker);
// Those who strike come to an end as soon as they can.
void cutAttacksShort(Battle& battle);

}  // namespace Quest
