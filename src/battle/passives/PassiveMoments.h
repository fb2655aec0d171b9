#pragma once

#include "battle/rules/Moment.h"

namespace Quest {

// All that captains', members', potential and supporters' skills do, count or forget at a moment
// without taking time for it. What takes time stands in `flow`.
void passivesAt(Battle& battle, Moment moment, const MomentDetail& detail, Outcome& outcome);

}  // namespace Quest
