#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "db/models/QuestKey.h"
#include "db/models/SyncState.h"
#include "db/user/UserQuest.h"

// The quests that the player has started: tries, clears and the deck of the last clear.
class UserQuestModel : public korveldb::UserQuest, public Synchronised<korveldb::UserQuest> {
public:
    using UserQuest::UserQuest;

    // How far a colosseum boss is, whose quests are its floors.
    struct BossClearInfo {
        int questCount = 0;
        int clearedCount = 0;
        bool isUntried = true;
    };

    // Quests that are newer than the master data belong to no area until these know them.
    static void insertFromJson(yajl_val entry);
    static void findAreas();
    // A list that changes while its pages are fetched may name a quest twice.
    static void removeRepeated();

    // A try or a clear, as the server counts them.
    static void save(QuestKey key, yajl_val userQuest);
    // Counts a clear that the server hasn't told of.
    static void addClear(QuestKey key);

    int getClearCountToday(int64_t now) const;
    // How often it counts as cleared: a repeatable quest begins anew each day.
    int getClearCount(bool isRepeatable, int64_t now) const;
    // The same as a limit of clears counts it.
    int getClearCountOfLimit(bool isRepeatable, int64_t now) const;
    static bool isClearQuest(QuestKey key);
    static int getClearCountQuest(QuestKey key, int64_t now);
    static bool isTriedAndNotCleared(QuestKey key);
    // The cleared quest that is the furthest, up to an area.
    static std::optional<UserQuestModel> createAdvanceClearedUserQuest(int areaId);
    // From the quests of each boss by its id.
    static std::map<int64_t, BossClearInfo> getBossClearInfos(
        const std::vector<int64_t>& areaIds,
        const std::map<int64_t, std::vector<int64_t>>& bossQuestIds);

    static bool isExistClearedDeck(QuestKey key);
    static bool isExistClearedDeck(int questId);
    static void setClearedDeck(QuestKey key, const std::string& deckJson);
    // Whether the quest may offer that deck: only special areas and the colosseum do.
    static bool isEnabledLastClearedDeck(QuestKey key);

private:
    static UserQuestModel rowOf(QuestKey key);
    void setCounts(yajl_val userQuest);
    bool hasClearedDeck() const;
};
