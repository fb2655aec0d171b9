/*
 * Answers questions about quests and events: what an area or event holds, what the player may play
 * or reach, what a play costs and how hard it is. The functions are static and keep nothing
 * between calls, so an answer holds for the moment it is given. QuestLister builds the lists,
 * while isOpenArea and isOpenChallengeQuest leave the verdict on a quest to QuestGates.
 */
#include "data/quest/QuestDataManager.h"

#include <algorithm>
#include <set>

#include "data/errand/ErrandBook.h"
#include "data/quest/QuestLister.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstQuestMap.h"
#include "db/master/MstScoreEvent.h"
#include "db/models/MissingText.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/UtilityForDateTime.h"

using masterdb3::MstEventQuestRelation;
using masterdb3::MstQuest;
using masterdb3::MstQuestMap;
using masterdb9::MstScoreEvent;

// ---- lists ----

std::vector<QuestInfo> QuestDataManager::getQuestList(int areaId) {
    EventLimits limits;
    return QuestLister(areaId, limits).list();
}

std::vector<QuestInfo> QuestDataManager::getColosseumQuestList(int areaId, int64_t bossId,
                                                               int64_t eventFinishTime) {
    EventLimits limits;
    std::vector<QuestInfo> quests = QuestLister(areaId, limits, bossId).list();
    for (QuestInfo& quest : quests) {
        // Only a quest whose bonus has an end gets the event's finish; the others keep their own
        // eventFinishTime.
        if (eventFinishTime > 0 && quest.bonusFinishTime > 0) {
            quest.eventFinishTime = eventFinishTime;
        }
    }
    return quests;
}

std::vector<QuestInfo> QuestDataManager::getEventQuests(int eventId) {
    std::vector<QuestInfo> quests;
    for (const int questId :
         findRows<MstEventQuestRelation>(MstEventQuestRelation::EventId == eventId)
             .all(&MstEventQuestRelation::questId)) {
        QuestInfo quest = getQuestInfo(MstAreaModel::SPECIAL_AREA_ID, questId);
        // A relation may name a quest that isn't found in the special area; getQuestInfo gives id
        // 0 for it, and it is left out.
        if (quest.questId != 0) {
            quests.push_back(std::move(quest));
        }
    }
    return quests;
}

QuestInfo QuestDataManager::getQuestInfo(int areaId, int questId) {
    return QuestLister::find(areaId, questId);
}

// ---- what he may play ----

bool QuestDataManager::isQuestVersionOk(const MstQuest& quest) {
    // Not a lowest version: a quest with a limit fits only the app version that equals it, so a
    // limit of 2.0 shuts out 2.1.
    return quest.clientVersionLimit->empty() ||
           quest.clientVersionLimit == KorvelCommon::m_application_version;
}

bool QuestDataManager::isQuestRookieErrandProgressOk(const MstQuest& quest) {
    const int64_t errandId = quest.rookieErrandProgressLimit;
    if (errandId < 1) {
        return true;
    }
    const std::vector<int64_t>& finished =
        UserErrandDataManager::getInstance().getFinishedParentErrands();
    return std::ranges::find(finished, errandId) != finished.end() ||
           ErrandBook::getInstance().getRate(ERRAND_GRADE_ROOKIE) == 100;
}

// A limit below 1 is none. With a limit of 3, the quest passes at 2 counted clears and fails at 3.
bool QuestDataManager::isQuestClearLimitOk(const MstQuest& quest, const UserQuestModel& record) {
    return quest.clearLimit < 1 ||
           record.getClearCountOfLimit(quest.repeatable, Clock::wallSeconds()) < quest.clearLimit;
}

bool QuestDataManager::isOpenArea(int areaId) {
    if (MstAreaModel::isVoyageArea(areaId)) {
        // An area of the voyage opens by itself, whatever the story says.
        return MstAreaModel::isEnableArea(areaId, Clock::wallSeconds());
    }
    const auto quests = findRows<MstQuest>(MstQuest::AreaId == areaId).all();
    const QuestGates gates(quests);
    // One open quest is enough, and an area without quests is closed. The gates get all quests of
    // the area, not just the one being tested.
    return std::ranges::any_of(quests, [&](const MstQuest& quest) {
        return gates.stateOf(quest) == CHALLENGE_STATE_OPEN;
    });
}

bool QuestDataManager::isAreaHaveBeenTo(int areaId) {
    return isOpenArea(areaId) && MstAreaMapScenarioModel::isAreaFinishedEnterScenario(areaId);
}

bool QuestDataManager::isOpenChallengeQuest(int areaId) {
    const auto quest = findRows<MstQuest>(MstQuest::AreaId == areaId && MstQuest::Enable > 0 &&
                                          MstQuest::EpisodeType == MstQuestModel::CHALLENGE_EPISODE)
                           .first();
    return quest && QuestGates({*quest}).stateOf(*quest) == CHALLENGE_STATE_OPEN;
}

static bool canMoveToEvent(int questId) {
    const int eventId = MstEventQuestRelationModel::getEventIdByQuestId(questId);
    const EventLimits limits;
    const bool isForJewels =
        std::ranges::any_of(MstJewelEventModel::getCurrentJewelEvent(Clock::wallSeconds()),
                            [eventId](const auto& event) { return event.eventId == eventId; });
    // For an event that is opened with jewels now, being unlocked isn't enough: hasEventQuests()
    // must hold too.
    return limits.isUnlocked(eventId) && (!isForJewels || limits.hasEventQuests());
}

bool QuestDataManager::canMoveQuest(int areaId, int questId) {
    if (MstAreaModel::isSpecialArea(areaId)) {
        return questId <= 0 || canMoveToEvent(questId);
    }
    if (!MstAreaMapScenarioModel::isAreaFinishedEnterScenario(areaId)) {
        return false;
    }
    const std::vector<QuestInfo> quests = getQuestList(areaId);
    const auto quest = std::ranges::find(quests, questId, &QuestInfo::questId);
    // Goes by the order of the list: with 11, 12 and 13 in it and only 11 cleared, 11 and 12 can
    // be reached, 13 not. The test for the first quest must stay ahead of std::prev, which has
    // nothing to step back to there.
    return quest != quests.end() &&
           (quest == quests.begin() || quest->isClear() || std::prev(quest)->isClear());
}

bool QuestDataManager::isInEvent(int questId) {
    const std::vector<int> eventIds =
        findRows<MstEventQuestRelation>(
            MstEventQuestRelation::AreaId == int{MstAreaModel::SPECIAL_AREA_ID} &&
            MstEventQuestRelation::QuestId == questId && MstEventQuestRelation::Enable > 0)
            .all(&MstEventQuestRelation::eventId);
    return !getRunningSchedules(eventIds).empty();
}

int QuestDataManager::getEventClearLimitCount(int eventId) {
    const std::vector<int> questIds =
        findRows<MstEventQuestRelation>(MstEventQuestRelation::EventId == eventId &&
                                        MstEventQuestRelation::Enable > 0)
            .all(&MstEventQuestRelation::questId);
    // Goes through the quest table first, so that relations to quests that don't exist add
    // nothing; the set also removes double ids.
    const auto known = findRows<MstQuest>(MstQuest::QuestId.in(questIds)).all(&MstQuest::questId);
    std::set<int> uncounted(known.begin(), known.end());
    int clears = 0;
    for (const UserQuestModel& record :
         findRows<UserQuestModel>(UserQuestModel::QuestId.in(uncounted)).all()) {
        // erase gives 1 just once for an id, so a second record of the same quest isn't added
        // again. Of the two counters the larger counts: a quest with 2 and 3 and another with 4
        // and 0 give 3 + 4 = 7.
        if (uncounted.erase(record.questId)) {
            clears += std::max(record.clearCount.value(), record.clearLimitCount.value());
        }
    }
    return clears;
}

int QuestDataManager::getStaminaOfNextPlay(const QuestInfo& quest, int rate) {
    // Three things must hold for a free play: the quest isn't cleared yet, it lies outside the
    // voyage, and isExistReduceStaminaFirstClearModel finds nothing for it. The rate has no effect
    // then.
    const bool isFree = !quest.isClear() && !MstAreaModel::isVoyageArea(quest.areaId) &&
                        !MstQuestConditionModel::isExistReduceStaminaFirstClearModel(quest.questId);
    return isFree ? 0 : quest.getStamina(rate);
}

bool QuestDataManager::hasKeysFor(const QuestInfo& quest) {
    return !quest.conditionQuest ||
           UserDataManager::getInstance().createUserData().getAdventureKey() >=
               MstQuestConditionModel::getNumberOfAdventureKey(quest.questId);
}

int QuestDataManager::getRemainingClearCount(const QuestInfo& quest) {
    // The event's limit goes before the quest's own. With a limit of 10 and 12 clears the result
    // is 0; -1 is kept for no limit, so callers must not take a negative number as used up.
    if (quest.eventClearLimit > 0) {
        return std::max(quest.eventClearLimit - getEventClearLimitCount(quest.eventId), 0);
    }
    const int limit =
        findRows<MstQuest>(MstQuest::QuestId == quest.questId).first(&MstQuest::clearLimit, 0);
    return limit > 0 ? std::max(limit - quest.clearLimitCount, 0) : -1;
}

// ---- what they are ----

std::string QuestDataManager::getQuestMapPrefix(int questId) {
    return findRows<MstQuestMap>(MstQuestMap::QuestId == questId)
        .first(&MstQuestMap::fileNamePrefix, "");
}

int QuestDataManager::getQuestDifficulty(int questId) {
    return findRows<MstQuest>(MstQuest::QuestId == questId).first(&MstQuest::difficulty, 0);
}

int QuestDataManager::getEventDifficulty(int eventId) {
    const std::vector<int> questIds =
        findRows<MstEventQuestRelation>(MstEventQuestRelation::EventId == eventId)
            .all(&MstEventQuestRelation::questId);
    return std::max(0, findRows<MstQuest>(MstQuest::AreaId == int{MstAreaModel::SPECIAL_AREA_ID} &&
                                          MstQuest::QuestId.in(questIds) && MstQuest::Enable == 1)
                           .orderByDescending(MstQuest::Difficulty)
                           .first(&MstQuest::difficulty, 0));
}

int QuestDataManager::getDifficultyIndex(int difficulty) {
    constexpr int kLowest[] = {1, 2, 4, 7, 10};
    // upper_bound finds the first bound above the difficulty, and its position is the number of
    // bounds reached: 0 gives 0, 5 gives 3 (for 1, 2 and 4), and 10 or more give 5.
    return static_cast<int>(std::ranges::upper_bound(kLowest, difficulty) - std::begin(kLowest));
}

int QuestDataManager::getDifficultyColorCode(int difficulty) {
    // One entry for each index, so a new bound in getDifficultyIndex needs a new colour here, or
    // the highest index reads past the end. A difficulty of 5 has index 3 and gets 0x00FCFF, which
    // is red FF, green FC and blue 00.
    constexpr int kColors[] = {-1, -1, 0x13FFAE, 0x00FCFF, 0x2095FF, 0x4352FF};
    return kColors[getDifficultyIndex(difficulty)];
}

std::string QuestDataManager::getEventCategoryByQuestId(int questId) {
    return MstEventModel::getEventCategory(
        MstEventQuestRelationModel::getEventIdByQuestId(questId));
}

std::string QuestDataManager::getQuestEventTitle(int eventId) {
    const auto events = MstEventModel::getRecords(eventId);
    return events.empty() ? "" : events.front().description.value();
}

std::string QuestDataManager::getQuestEventRecommendInfo(int eventId) {
    const auto events = MstEventModel::getRecords(eventId);
    if (events.empty()) {
        return "";
    }
    // The event's own text goes first, then that of its group; a group id below 1 means no group
    // and isn't looked up.
    if (std::string own = textOrNothing(events.front().recommendInfo); !own.empty()) {
        return own;
    }
    const int groupId = events.front().eventGroupId;
    const auto group = groupId > 0 ? MstEventGroupModel::getEventGroupModel(groupId) : std::nullopt;
    return group ? textOrNothing(group->recommendInfo) : "";
}

bool QuestDataManager::hasHeldBattleRoyal() {
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    // Asks about the present, not the past: the event must have started and not ended, with both
    // limits included.
    return findRows<MstScoreEvent>(MstScoreEvent::EventType ==
                                       int{MstEventModel::SCOREEVENTTYPE_BATTLEROYALE} &&
                                   MstScoreEvent::StartAt <= now && MstScoreEvent::EndAt >= now)
        .isExist();
}
