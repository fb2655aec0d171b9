/*
 * Works out whether the events behind a list of ids can be played now and, if not, what is in the
 * way. The constructor takes the time, the unlocks and the current jewel events once, so each
 * later question is answered from that same snapshot. An event can open in two ways, by its
 * schedule or by jewels; the second is looked at only if the first opens nothing.
 */
#include "scenes/materialguide/EventStates.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserJewelEventModel.h"
#include "framework/core/LTDateTime.h"

// The server's clock may be that much ahead of the device's.
static constexpr int kClockTolerance = 30;

// Open if one event is, otherwise what is in the way of the last one.
template <class StateOf>
static CHALLENGE_STATE lastOrOpen(const std::vector<int>& eventIds, const StateOf& stateOf) {
    // An empty list keeps this value.
    CHALLENGE_STATE state = CHALLENGE_STATE_UNKNOWN;
    for (const int eventId : eventIds) {
        state = stateOf(eventId);
        if (state == CHALLENGE_STATE_OPEN) {
            break;
        }
    }
    return state;
}

static bool isUnlocked(MstUnlockLevelModel::UNLOCK_CATEGORY category) {
    return TutorialContentLockUtility::isUnlockOrLevelOverContentCategory(
        category, UserDataManager::getInstance().createUserData().getRank());
}

EventStates::EventStates()
    : m_now(Clock::wallSeconds()),
      m_hasEventQuests(isUnlocked(MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST)),
      m_hasChallengeQuests(isUnlocked(MstUnlockLevelModel::UNLOCK_CATEGORY_CHALLENGE_QUEST)),
      m_jewelEvents(MstJewelEventModel::getCurrentJewelEvent()) {}

CHALLENGE_STATE EventStates::of(const std::vector<int>& eventIds) const {
    const CHALLENGE_STATE scheduled =
        lastOrOpen(eventIds, [this](int eventId) { return bySchedule(eventId); });
    // With neither way open, the greater enum value is reported, so the order of the enumerators
    // decides which obstacle the player sees.
    return scheduled == CHALLENGE_STATE_OPEN
               ? scheduled
               : std::max(scheduled,
                          lastOrOpen(eventIds, [this](int eventId) { return byJewels(eventId); }));
}

CHALLENGE_STATE EventStates::bySchedule(int eventId) const {
    const std::vector<MstEventModel> events = MstEventModel::getRecords(eventId);
    if (events.empty()) {
        return CHALLENGE_STATE_UNKNOWN;
    }
    const MstEventModel& event = events.front();
    // Tested before the schedule, so a locked event counts as locked even on days when it doesn't
    // run.
    if ((event.category == MstEventModel::CATEGORY_EVENT && !m_hasEventQuests) ||
        (event.category == MstEventModel::CATEGORY_CHALLANGE && !m_hasChallengeQuests)) {
        return CHALLENGE_STATE_LOCKED;
    }
    const auto schedules =
        findRows<MstEventScheduleModel>(MstEventScheduleModel::EventId == eventId).all();
    const int today = lussetBase::util::LTDateTime(m_now).wday();
    // One fitting row is enough. A negative weekday fits every day, and a finish below 1 means no
    // end. The start is included, the finish is not: a row from 1000 to 2000 runs at 1000 but no
    // longer at 2000.
    const bool isRunning = std::ranges::any_of(schedules, [&](const MstEventScheduleModel& row) {
        const int64_t finish = row.getFinishTime();
        return (row.dayOfWeek < 0 || row.dayOfWeek == today) && row.getStartTime() <= m_now &&
               (finish < 1 || finish > m_now);
    });
    // The clear limit counts only while a row is running, and a limit of 0 is none. With a limit
    // of 3, the third clear gives CLEAR_LIMIT.
    return schedules.empty() ? CHALLENGE_STATE_UNKNOWN
           : !isRunning      ? CHALLENGE_STATE_CLOSED
           : event.clearLimit > 0 &&
                   QuestDataManager::getEventClearLimitCount(eventId) >= event.clearLimit
               ? CHALLENGE_STATE_CLEAR_LIMIT
               : CHALLENGE_STATE_OPEN;
}

CHALLENGE_STATE EventStates::byJewels(int eventId) const {
    if (!findRows<MstJewelEventModel>(MstJewelEventModel::EventId == eventId).isExist()) {
        return CHALLENGE_STATE_UNKNOWN;
    }
    const std::string category = MstEventModel::getEventCategory(eventId);
    // An event without a category is treated as a challenge and so needs both unlocks.
    const bool isChallenge = category.empty() || category == MstEventModel::CATEGORY_CHALLANGE;
    if (!m_hasEventQuests || (isChallenge && !m_hasChallengeQuests)) {
        return CHALLENGE_STATE_LOCKED;
    }
    CHALLENGE_STATE state = CHALLENGE_STATE_CLOSED;
    for (const MstJewelEventModel& event : m_jewelEvents) {
        if (event.eventId != eventId) {
            continue;
        }
        const auto release =
            findRows<UserJewelEventModel>(UserJewelEventModel::JewelEventId == event.uniqueId)
                .first();
        // Open if never released, if releases are left, or while the last release still runs. With
        // a start of 1020, 600 seconds and a device time of 1000, the tolerance lets the start
        // pass (1020 <= 1030), and the event stays open until 1620.
        if (!release || release->releaseCount < event.releaseLimit ||
            (release->startAt->timeStamp() <= m_now + kClockTolerance &&
             m_now < release->startAt->timeStamp() + event.releaseSecond)) {
            return CHALLENGE_STATE_OPEN;
        }
        // The search goes on, as another jewel event for the same id may still be open. CLOSED
        // remains only if none of the current ones has this id.
        state = CHALLENGE_STATE_RELEASES_USED;
    }
    return state;
}
