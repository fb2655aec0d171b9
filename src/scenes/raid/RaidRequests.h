#pragma once

#include "net/http/ServerCall.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/raid/RaidEntries.h"

// What the raid's screens ask the game server. What the replies tell goes to RaidMemory.
namespace RaidRequests {

// The player's alliance, the standing of both in the raid, and the raid itself.
void fetch(int eventId, RZHttpAgent& agent, AsyncCallback done);

// Success when the server has heard it or doesn't want to.
void tellDamage(int eventQuestId, uint64_t userQuestId, int64_t damage, RZHttpAgent& agent,
                AsyncCallback done);

// Quests that are over without a fight, and what they brought.
struct Loot {
    JsonTree reply;  // keeps the drops
    std::vector<QuestResult::DropItem> drops;
};
using LootCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const Loot&)>;
void skip(int eventQuestId, int count, RZHttpAgent& agent, LootCallback done);

// Neither is sent twice: after a lost answer only the raid itself tells whether it counted.
void raiseBoss(int64_t bossId, RZHttpAgent& agent, AsyncCallback done);
void thank(uint64_t userBossId, RZHttpAgent& agent, AsyncCallback done);

void callForHelp(uint64_t userBossId, RZHttpAgent& agent, AsyncCallback done);
void fetchCalls(int eventId, RZHttpAgent& agent, AsyncCallback done);
void fetchBonds(RZHttpAgent& agent, AsyncCallback done);
// The player sees it now.
void tellSeen(const RaidNotice& notice, RZHttpAgent& agent, AsyncCallback done);

// How often the alliance has won and helped.
struct Missions {
    int battles = 0;
    int rescues = 0;
};
using MissionsCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, Missions)>;
void fetchMissions(int eventId, RZHttpAgent& agent, MissionsCallback done);

}  // namespace RaidRequests
