#include "data/quest/QuestDataManager.h"

#include <algorithm>
#include <set>

#include "data/errand/UserErrandDataManager.h"
#include "data/quest/QuestGates.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"

using masterdb3::MstEventQuestRelation;
using masterdb3::MstQuest;

bool QuestDataManager::isQuestVersionOk(const MstQuest& quest) {
    return quest.clientVersionLimit->empty() ||
           quest.clientVersionLimit == KorvelCommon::m_application_version;
}

bool QuestDataManager::isQuestRookieErrandProgressOk(const MstQuest& quest) {
    const int64_t errandId = quest.rookieErrandProgressLimit;
    if (errandId < 1) {
        return true;
    }
    auto& errands = UserErrandDataManager::getInstance();
    const std::vector<int64_t>& finished = errands.getFinishedParentErrands();
    return std::ranges::find(finished, errandId) != finished.end() ||
           errands.getFinishedRookieErrandRate() == 100;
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

bool QuestDataManager::canMoveQuest(int areaId, int questId) {
    if (!MstAreaMapScenarioModel::isAreaFinishedEnterScenario(areaId)) {
        return false;
    }
    auto quests = findRows<MstQuest>(MstQuest::AreaId == areaId && MstQuest::Enable == 1)
                      .orderBy(MstQuest::SortNo)
                      .all();
    const QuestGates gates(quests);
    std::erase_if(quests, [&](const MstQuest& quest) {
        return gates.stateOf(quest) != CHALLENGE_STATE_OPEN;
    });
    const auto isCleared = [&](const MstQuest& quest) {
        const UserQuestModel* record = gates.recordOf(areaId, quest.questId);
        return record && record->clearCount > 0;
    };
    const auto quest = std::ranges::find_if(
        quests, [questId](const MstQuest& quest) { return quest.questId == questId; });
    return quest != quests.end() &&
           (quest == quests.begin() || isCleared(*quest) || isCleared(*std::prev(quest)));
}

bool QuestDataManager::isInEvent(int questId) {
    using Schedule = MstEventScheduleModel;
    const std::vector<int> eventIds =
        findRows<MstEventQuestRelation>(
            MstEventQuestRelation::AreaId == int{MstAreaModel::SPECIAL_AREA_ID} &&
            MstEventQuestRelation::QuestId == questId && MstEventQuestRelation::Enable > 0)
            .all(&MstEventQuestRelation::eventId);
    if (eventIds.empty()) {
        return false;
    }
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    const int today = lussetBase::util::LTDateTime(now).wday();
    const std::vector<Schedule> schedules = Schedule::getAvailableEventSchedule(
        findRows<Schedule>(
            Schedule::EventId.in(eventIds) && Schedule::Enable > 0 &&
            (Schedule::DayOfWeek < 0 || Schedule::DayOfWeek == today) &&
            (Schedule::EventGroup < 0 || Schedule::EventGroup == UserModel::getEventGroup()))
            .all());
    return std::ranges::any_of(schedules, [now](const Schedule& schedule) {
        const int64_t finish = schedule.getFinishTime();
        return schedule.getStartTime() <= now && (finish <= 0 || now < finish);
    });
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
