#pragma once

#include <vector>

#include "battle/data/RaidQuest.h"
#include "scenes/deck/CrewVisit.h"

// Who waits for the raid's crew of each page: those of the chosen boss's difficulty, and the super
// bosses. Null, or a quest without a boss: the hardest ones.
std::vector<CrewBoss> listRaidBosses(int eventId, const Quest::RaidQuest* raid);
