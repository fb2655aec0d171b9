/*
 * Finds the event schedules and the jewel releases that count for the player at this moment, and
 * the limits that still keep him out. The schedule queries share find(), which adds the player's
 * event group and sorts by start, latest first; QuestLister relies on that order when it takes the
 * first match. getJewelReleases() reduces releases to end times by event, and getQuestsOf()
 * spreads these over the quests of each event.
 */
#include "data/quest/RunningEvents.h"

#include "data/quest/ContentConditions.h"
#include "data/quest/QuestDataManager.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "db/models/user/UserModel.h"
#include "framework/core/UtilityForDateTime.h"

using Schedule = MstEventScheduleModel;
using UtilityForDateTime::getCurrentSecond;

namespace {

litesql::Expr isForPlayer() {
    return Schedule::EventGroup < 0 || Schedule::EventGroup == UserModel::getEventGroup();
}

std::vector<Schedule> find(const litesql::Expr& condition) {
    return Schedule::getAvailableEventSchedule(findRows<Schedule>(condition && isForPlayer())
                                                   .orderByDescending(Schedule::StartDate)
                                                   .orderByDescending(Schedule::StartTime)
                                                   .all(),
                                               Clock::wallSeconds());
}

}  // namespace

std::vector<Schedule> getRunningSchedules(const std::vector<int>& eventIds) {
    return eventIds.empty()
               ? std::vector<Schedule>()
               : find(Schedule::EventId.in(eventIds) && isRunning<Schedule>(getCurrentSecond()));
}

std::vector<Schedule> getAllRunningSchedules(int64_t secondsAhead) {
    const int64_t now = getCurrentSecond();
    // The start is checked against the later moment, the end against now: at 1000 with 600 ahead,
    // a start at 1600 is found, an end at 999 isn't.
    return find(isRunning<Schedule>(now, now + secondsAhead));
}

std::vector<Schedule> getOwnSchedules(const std::vector<int>& eventIds) {
    // isRunning() would test Enable itself; without it the test has to stand here.
    return find(Schedule::EventId.in(eventIds) && Schedule::Enable > 0);
}

EventLimits::EventLimits()
    : m_hasEventQuests(
          ContentConditions::isMetOrUnlocked(MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST)),
      m_hasChallengeQuests(ContentConditions::isMetOrUnlocked(
          MstUnlockLevelModel::UNLOCK_CATEGORY_CHALLENGE_QUEST)) {}

bool EventLimits::isUnlocked(int eventId) const {
    const std::string category = MstEventModel::getEventCategory(eventId);
    // An event without category counts as an ordinary one; categories other than these two have no
    // lock.
    return category.empty() || category == MstEventModel::CATEGORY_EVENT ? m_hasEventQuests
           : category == MstEventModel::CATEGORY_CHALLANGE               ? m_hasChallengeQuests
                                                                         : true;
}

bool EventLimits::isReached(int eventId) {
    // try_emplace() tells whether the event is asked for the first time; then the clears are
    // counted, and later calls get the stored answer. Clears made meanwhile don't show, so they
    // need a new EventLimits.
    const auto [reached, isNew] = m_isReached.try_emplace(eventId);
    if (isNew) {
        const auto events = MstEventModel::getRecords(eventId);
        const int limit = events.empty() ? 0 : events.front().clearLimit.value();
        // A limit of 0 means none. With a limit of 3, the third clear reaches it.
        reached->second = limit > 0 && QuestDataManager::getEventClearLimitCount(eventId) >= limit;
    }
    return reached->second;
}

QuestReleases getQuestsOf(const std::map<int64_t, int64_t>& finishTimes) {
    using Relation = masterdb3::MstEventQuestRelation;
    std::vector<int> eventIds;
    for (const auto& [eventId, finishTime] : finishTimes) {
        eventIds.push_back(eventId);
    }
    QuestReleases quests;
    if (!eventIds.empty()) {
        for (const Relation& relation : findRows<Relation>(Relation::EventId.in(eventIds)).all()) {
            // at() finds each id, as the query asked for just these.
            quests[relation.questId] = {relation.eventId, finishTimes.at(relation.eventId)};
        }
    }
    return quests;
}

QuestReleases getJewelReleases() {
    const int64_t now = getCurrentSecond();
    std::map<int64_t, int64_t> finishTimes;
    for (const UserJewelEventModel& release : findRows<UserJewelEventModel>().all()) {
        const auto event = findRows<MstJewelEventModel>(MstJewelEventModel::UniqueId ==
                                                        release.jewelEventId.value())
                               .first();
        const int64_t start = release.startAt->timeStamp();
        // At 1000 a start of 1300 still counts and 1301 doesn't; the second of the end is already
        // outside.
        if (event && start <= now + kJewelClockTolerance && now < start + event->releaseSecond) {
            finishTimes[event->eventId] = start + event->releaseSecond;
        }
    }
    return getQuestsOf(finishTimes);
}
