#pragma once

#include <vector>

#include "battle/data/RaidQuest.h"
#include "scenes/deck/CrewVisit.h"

class RZSceneBase;

// The editor of the raid's crews.
namespace RaidCrews {

// Before a fight, on the page of the boss. The choice of a helper follows.
RZSceneBase* createBefore(const Quest::RaidQuest& raid);
// Who waits for the crew of each page.
std::vector<CrewBoss> listBosses(const Quest::RaidQuest& raid);
// Without a quest.
RZSceneBase* create(int eventId);

}  // namespace RaidCrews
