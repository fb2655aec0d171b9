#pragma once

#include "battle/rules/Moment.h"

namespace Quest {

// The same for last taps, rushes, super cooperations and the captains' actions: gear, combination,
// hunger, stealth, toys, jumps and the like.
void specialsAt(Battle& battle, Moment moment, const MomentDetail& detail, Outcome& outcome);

}  // namespace Quest
