#pragma once

#include "arenafight/data/FightDescription.h"
#include "arenafight/data/FightFacts.h"

namespace arenafight {

// What the master data and the animations tell of those who fight. Their resources must be there.
FightFacts readFacts(const FightDescription& description);

}  // namespace arenafight
