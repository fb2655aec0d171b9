#pragma once

#include <map>
#include <set>
#include <vector>

#include "db/master/MstQuest.h"
#include "db/models/user/UserQuestModel.h"

// What an area gives once it is cleared.
struct AreaClearBonus {
    enum CONTENT_TYPE { OTHER = 0, JEWEL = 1, CHARACTER = 2, SHIP = 3 };

    int64_t serverId = 0;
    CONTENT_TYPE contentType = OTHER;
    int contentId = 0;
    int quantity = 0;
};
std::vector<AreaClearBonus> getAreaClearBonuses(int areaId);

// How far the player is in areas, and how many jewels are left for him there. Some quests are a
// group, which gives a jewel when the last of them is cleared.
class AreaProgress {
public:
    explicit AreaProgress(const std::vector<int>& areaIds);

    // Null when he has not tried it.
    const UserQuestModel* recordOf(QuestKey quest) const;

    // Whether all of its quests are cleared but the challenge quests.
    bool isAreaClear(int areaId) const;
    // By clearing this quest now.
    bool canReceiveJewel(const masterdb3::MstQuest& quest) const;
    // In groups that aren't complete, and for the area itself.
    int getJewelsLeft(int areaId) const;

private:
    using Quest = masterdb3::MstQuest;

    bool isClear(const Quest& quest) const;
    const std::vector<Quest>& questsOf(int areaId) const;

    std::map<int, std::vector<Quest>> m_quests;  // by area, in their order
    std::map<QuestKey, UserQuestModel> m_records;
};
