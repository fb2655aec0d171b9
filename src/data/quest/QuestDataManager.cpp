#include "data/quest/QuestDataManager.h"

#include <algorithm>
#include <set>

#include "data/quest/QuestGates.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/Rows.h"
#include "db/models/master/MstAreaMapScenarioModel.h"
#include "db/models/master/MstAreaModel.h"
#include "framework/core/KorvelCommon.h"

using masterdb3::MstEventQuestRelation;
using masterdb3::MstQuest;

bool QuestDataManager::isQuestVersionOk(const MstQuest& quest) {
    return quest.clientVersionLimit->empty() ||
           quest.clientVersionLimit == KorvelCommon::m_application_version;
}

bool QuestDataManager::isQuestRookieErrandProgressOk(const MstQuest& quest) {
    if (quest.rookieErrandProgressLimit > 0) {
        notBuilt("grade of errands");
    }
    return true;
}

bool QuestDataManager::isQuestClearLimitOk(const MstQuest& quest, const UserQuestModel& record) {
    const int clears = quest.repeatable && record.clearCount > 0
                           ? record.getClearCountToday()
                           : std::max(record.clearCount.value(), record.clearLimitCount.value());
    return quest.clearLimit < 1 || clears < quest.clearLimit;
}

bool QuestDataManager::isOpenArea(int areaId) {
    if (MstAreaModel::isVoyageArea(areaId)) {
        notBuilt("areas of the voyage");
        return false;
    }
    const auto quests = findRows<MstQuest>(MstQuest::AreaId == areaId).all();
    const QuestGates gates(quests);
    return std::ranges::any_of(quests, [&](const MstQuest& quest) {
        return gates.stateOf(quest) == CHALLENGE_STATE_OPEN;
    });
}

bool QuestDataManager::isAreaHaveBeenTo(int areaId) {
    return isOpenArea(areaId) && MstAreaMapScenarioModel::isAreaFinishedEnterScenario(areaId);
}

int QuestDataManager::getEventClearLimitCount(int eventId) {
    const std::vector<int> questIds =
        findRows<MstEventQuestRelation>(MstEventQuestRelation::EventId == eventId &&
                                        MstEventQuestRelation::Enable > 0)
            .all(&MstEventQuestRelation::questId);
    const auto known = findRows<MstQuest>(MstQuest::QuestId.in(questIds)).all(&MstQuest::questId);
    std::set<int> uncounted(known.begin(), known.end());
    int clears = 0;
    for (const UserQuestModel& record :
         findRows<UserQuestModel>(UserQuestModel::QuestId.in(uncounted)).all()) {
        if (uncounted.erase(record.questId)) {
            clears += std::max(record.clearCount.value(), record.clearLimitCount.value());
        }
    }
    return clears;
}
