#pragma once

#include "data/quest/QuestInfo.h"
#include "db/models/master/raid/MstVinclaBattleEventQuestModel.h"
#include "scenes/raid/RaidState.h"

// What a raid's strip offers: a quest, with its boss if it has one.
struct RaidEntry {
    MstVinclaBattleEventQuestModel row;
    QuestInfo quest;
    std::optional<Quest::RaidBoss> boss;

    bool isSuperBoss() const;
    int getEventQuestId() const { return static_cast<int>(row.serverId); }
};

// Another player calls for help against his boss.
struct RaidCall {
    Quest::RaidRescue rescue;
    // His bond with the player; -1 for none.
    int bondRank = -1;
    int bondPoints = -1;
    int bossQuestEnemyId = -1;

    bool isOver() const;
};

// A player whom raids have bound to this one.
struct RaidBond {
    std::string nickname;
    int level = -1;
    std::string achievement;
    bool isFellow = false;
    bool isAllianceMember = false;
    int characterId = -1;
    int league = -1;
    int leaguePlace = -1;
    int rank = -1;
    int points = -1;
};

// The normal quests and one for each boss, without what the master data lack.
std::vector<RaidEntry> listEntries(const RaidState& state);
// A boss moves on to another quest as he rises, and is found there. Null when he isn't there.
const RaidEntry* findEntry(const std::vector<RaidEntry>& entries, int eventQuestId);
bool hasSuperBoss(const RaidState& state);
// Nothing when the master data lack its boss.
std::optional<RaidCall> readRaidCall(const ServerObject& json);
RaidBond readRaidBond(const ServerObject& json);

// What the battle has to know.
Quest::RaidQuest choose(const RaidEntry& entry);
Quest::RaidQuest choose(const RaidCall& call);
