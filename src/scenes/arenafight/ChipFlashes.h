#pragma once

#include "arenafight/state/FightEvent.h"

namespace arenafight {

class FightView;

// What happens to somebody flashes on his chip, too.
void flashChips(const FightView& view, const FightEvent& event);
void flashGauge(const FightView& view, FighterId id, bool isFilled);

}  // namespace arenafight
