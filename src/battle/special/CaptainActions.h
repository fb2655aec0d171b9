#pragma once

#include "battle/data/PassiveEffects.h"
#include "battle/rules/Moment.h"

namespace Quest {

class Actor;
struct Battle;

// What a captain can do besides his skill: jump out of reach, hide, or go into another gear. Asked
// for by a swipe; None when there is nothing, or not now.
CaptainEffect captainActionOf(const Battle& battle, const Actor& captain);
void takeCaptainAction(Battle& battle, Actor& captain, CaptainEffect action, Outcome& outcome);

// Gears need power, which recovery slots and perfect hits give.
void gainPower(Actor& captain);
// A turn has passed for those who jumped, hid or changed gear.
void countDownCaptainActions(Battle& battle, Outcome& outcome);

}  // namespace Quest
