/*
 * Answers from memory which quests of a given list may be played, after the constructor has
 * fetched their open conditions and the player's records. stateOf() joins version, errand
 * progress, clear limit and prerequisite into one state. Ask it about quests that were handed to
 * the constructor: for others the conditions may not be loaded, and they would then count as
 * unlocked.
 */
#include "data/quest/QuestGates.h"

#include <set>

#include "data/quest/QuestDataManager.h"
#include "db/models/Rows.h"

using masterdb3::MstQuest;
using masterdb3::MstQuestOpen;

QuestGates::QuestGates(const std::vector<MstQuest>& quests) {
    std::set<int> questIds;
    for (const MstQuest& quest : quests) {
        questIds.insert(quest.questId);
    }
    const auto conditions = findRows<MstQuestOpen>(MstQuestOpen::QuestId.in(questIds)).all();
    for (const MstQuestOpen& condition : conditions) {
        m_conditions.emplace(QuestKey{condition.areaId, condition.questId}, condition);
        // The required quests may lie outside the list, so their ids join the set before the
        // records are read; without their records the quests that depend on them would stay
        // locked.
        questIds.insert(condition.requiredQuestId);
    }
    for (const UserQuestModel& record :
         findRows<UserQuestModel>(UserQuestModel::QuestId.in(questIds)).all()) {
        m_records.emplace(QuestKey{record.areaId, record.questId}, record);
    }
}

const UserQuestModel* QuestGates::recordOf(QuestKey quest) const {
    const auto found = m_records.find(quest);
    return found == m_records.end() ? nullptr : &found->second;
}

bool QuestGates::isUnlocked(const MstQuest& quest) const {
    const auto found = m_conditions.find({quest.areaId, quest.questId});
    if (found == m_conditions.end()) {
        return true;
    }
    const MstQuestOpen& condition = found->second;
    const UserQuestModel* const required =
        recordOf({condition.requiredAreaId, condition.requiredQuestId});
    return required && required->clearCount > 0;
}

CHALLENGE_STATE QuestGates::stateOf(const MstQuest& quest) const {
    const UserQuestModel* const record = recordOf({quest.areaId, quest.questId});
    // The first reason that applies wins: a quest at its clear limit shows that even while its
    // prerequisite is unmet.
    return !QuestDataManager::isQuestVersionOk(quest)                ? CHALLENGE_STATE_CLOSED
           : !QuestDataManager::isQuestRookieErrandProgressOk(quest) ? CHALLENGE_STATE_LOCKED
           : record && !QuestDataManager::isQuestClearLimitOk(quest, *record)
               ? CHALLENGE_STATE_CLEAR_LIMIT
           : !isUnlocked(quest) ? CHALLENGE_STATE_LOCKED
                                : CHALLENGE_STATE_OPEN;
}
