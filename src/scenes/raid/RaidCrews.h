#pragma once

#include "battle/data/RaidQuest.h"

class RZSceneBase;

// The editor of the raid's crews.
namespace RaidCrews {

// Before a fight, on the page of the boss. The choice of a helper follows.
RZSceneBase* createBefore(const Quest::RaidQuest& raid);
// Without a quest.
RZSceneBase* create(int eventId);

}  // namespace RaidCrews
