#pragma once

#include "fight/data/FightDescription.h"
#include "fight/data/FightFacts.h"

namespace arena {

// What the master data and the animations tell of those who fight. Their resources must be there.
FightFacts readFacts(const FightDescription& description);

}  // namespace arena
