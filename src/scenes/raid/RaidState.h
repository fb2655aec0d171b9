#pragma once

#include <optional>
#include <set>

#include "battle/data/RaidQuest.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"
#include "framework/json/ServerObject.h"
#include "scenes/raid/RaidNotice.h"

// One raid, as the server told it last.
struct RaidState {
    static constexpr int MOST_SHOWN = 99'999;  // of coins and tickets

    MstVinclaBattleEventModel event;
    int coins = 0;
    int superCoins = 0;
    int tickets = 0;
    // The player's own, then his alliance's.
    std::vector<Quest::RaidBoss> bosses;
    // Quests that are skipped, never fought.
    std::set<int64_t> skippable;
    // Seconds between two questions for calls, or for bonds.
    int64_t interval = 0;
    // Until then the player may not help.
    int64_t helpsFrom = 0;
    std::string allianceName;
    bool hasJustJoined = false;
    std::vector<RaidNotice> notices;

    int getEventId() const { return static_cast<int>(event.serverId); }
    bool isRunning() const;
    void takeCounts(const ServerObject& counts);
    // When the first of the player's open calls runs out; 0 for none.
    int64_t getEarliestCall() const;
};

// Nothing when the reply or the master data lack the raid.
std::optional<RaidState> readRaidState(int eventId, const ServerObject& reply);
// Nothing when the master data lack his quest.
std::optional<Quest::RaidBoss> readRaidBoss(const ServerObject& json);
