/*
 * Loads the quests and the player's records of the given areas once, and works out from them what
 * is cleared and which jewels are left. The constructor fills both maps and no method changes them
 * later, so an object shows the records as they were when it was built. Area bonuses are read from
 * the master data at each call.
 */
#include "data/quest/AreaProgress.h"

#include "db/master/MstAreaBonus.h"
#include "db/models/Rows.h"
#include "db/models/TextCode.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "framework/core/Clock.h"

using masterdb3::MstQuest;
using masterdb9::MstAreaBonus;

std::vector<AreaClearBonus> getAreaClearBonuses(int areaId) {
    // In the order of CONTENT_TYPE from JEWEL on: "Character" at index 1 becomes 2, CHARACTER.
    static constexpr const char* kTypes[] = {"Jewel", "Character", "Ship"};
    std::vector<AreaClearBonus> bonuses;
    for (const MstAreaBonus& row : findRows<MstAreaBonus>(MstAreaBonus::AreaId == areaId).all()) {
        bonuses.push_back(
            {row.serverId,
             codeOf(row.contentType.value(), kTypes, AreaClearBonus::JEWEL, AreaClearBonus::OTHER),
             row.contentId, row.quantity});
    }
    return bonuses;
}

AreaProgress::AreaProgress(const std::vector<int>& areaIds) {
    for (Quest& quest : findRows<Quest>(Quest::AreaId.in(areaIds)).orderBy(Quest::SortNo).all()) {
        m_quests[quest.areaId].push_back(std::move(quest));
    }
    for (UserQuestModel& record :
         findRows<UserQuestModel>(UserQuestModel::AreaId.in(areaIds)).all()) {
        m_records.emplace(QuestKey{record.areaId, record.questId}, std::move(record));
    }
}

const UserQuestModel* AreaProgress::recordOf(QuestKey quest) const {
    const auto found = m_records.find(quest);
    return found == m_records.end() ? nullptr : &found->second;
}

bool AreaProgress::isClear(const Quest& quest) const {
    const UserQuestModel* const record = recordOf({quest.areaId, quest.questId});
    // Depends on the present time, unlike isAreaClear, which takes the plain clearCount.
    return record && record->getClearCount(quest.repeatable, Clock::wallSeconds()) > 0;
}

const std::vector<MstQuest>& AreaProgress::questsOf(int areaId) const {
    static const std::vector<Quest> none;
    const auto found = m_quests.find(areaId);
    return found == m_quests.end() ? none : found->second;
}

bool AreaProgress::isAreaClear(int areaId) const {
    bool hasQuests = false;
    for (const Quest& quest : questsOf(areaId)) {
        const UserQuestModel* const record = recordOf({areaId, quest.questId});
        if (quest.episodeType != MstQuestModel::CHALLENGE_EPISODE) {
            hasQuests = true;
            if (!record || record->clearCount <= 0) {
                return false;
            }
        }
    }
    // An area without quests, or with challenge quests alone, doesn't count as clear.
    return hasQuests;
}

bool AreaProgress::canReceiveJewel(const Quest& quest) const {
    // The quest must be the last open one of its group. With A and B clear and C open, C gives
    // true; with B open too, neither does.
    return quest.jewelGroupId >= 0 && !isClear(quest) &&
           std::ranges::all_of(questsOf(quest.areaId), [&](const Quest& other) {
               return other.jewelGroupId != quest.jewelGroupId.value() ||
                      other.questId == quest.questId.value() || isClear(other);
           });
}

int AreaProgress::getJewelsLeft(int areaId) const {
    int jewels = 0;
    int lastGroup = 0;
    for (const Quest& quest : questsOf(areaId)) {
        // A group counts once, at its first open quest, provided that its quests follow each other
        // in SortNo. Open quests of groups 2, 2 and 5 make two jewels; an area bonus of 5 jewels,
        // still to be had, makes it 7.
        if (quest.jewelGroupId > 0 && quest.jewelGroupId != lastGroup && !isClear(quest)) {
            lastGroup = quest.jewelGroupId;
            ++jewels;
        }
    }
    if (!isAreaClear(areaId)) {
        for (const AreaClearBonus& bonus : getAreaClearBonuses(areaId)) {
            jewels += bonus.contentType == AreaClearBonus::JEWEL ? bonus.quantity : 0;
        }
    }
    return jewels;
}
