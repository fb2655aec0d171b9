#include "scenes/growth/EventStates.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "framework/core/UtilityForDateTime.h"

// Open if one event is, otherwise what is in the way of the last one.
template <class StateOf>
static CHALLENGE_STATE lastOrOpen(const std::vector<int>& eventIds, const StateOf& stateOf) {
    CHALLENGE_STATE state = CHALLENGE_STATE_UNKNOWN;
    for (const int eventId : eventIds) {
        state = stateOf(eventId);
        if (state == CHALLENGE_STATE_OPEN) {
            break;
        }
    }
    return state;
}

EventStates::EventStates()
    : m_jewelEvents(MstJewelEventModel::getCurrentJewelEvent(Clock::wallSeconds())) {}

CHALLENGE_STATE EventStates::of(const std::vector<int>& eventIds) const {
    const CHALLENGE_STATE scheduled =
        lastOrOpen(eventIds, [this](int eventId) { return bySchedule(eventId); });
    return scheduled == CHALLENGE_STATE_OPEN
               ? scheduled
               : std::max(scheduled,
                          lastOrOpen(eventIds, [this](int eventId) { return byJewels(eventId); }));
}

CHALLENGE_STATE EventStates::bySchedule(int eventId) const {
    if (MstEventModel::getRecords(eventId).empty()) {
        return CHALLENGE_STATE_UNKNOWN;
    }
    using Schedule = MstEventScheduleModel;
    const bool isScheduled = findRows<Schedule>(Schedule::EventId == eventId).isExist();
    return !m_limits.isUnlocked(eventId)            ? CHALLENGE_STATE_LOCKED
           : !isScheduled                           ? CHALLENGE_STATE_UNKNOWN
           : getRunningSchedules({eventId}).empty() ? CHALLENGE_STATE_CLOSED
           : m_limits.isReached(eventId)            ? CHALLENGE_STATE_CLEAR_LIMIT
                                                    : CHALLENGE_STATE_OPEN;
}

CHALLENGE_STATE EventStates::byJewels(int eventId) const {
    if (!findRows<MstJewelEventModel>(MstJewelEventModel::EventId == eventId).isExist()) {
        return CHALLENGE_STATE_UNKNOWN;
    }
    const std::string category = MstEventModel::getEventCategory(eventId);
    const bool isChallenge = category.empty() || category == MstEventModel::CATEGORY_CHALLANGE;
    if (!m_limits.hasEventQuests() || (isChallenge && !m_limits.hasChallengeQuests())) {
        return CHALLENGE_STATE_LOCKED;
    }
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    CHALLENGE_STATE state = CHALLENGE_STATE_CLOSED;
    for (const MstJewelEventModel& event : m_jewelEvents) {
        if (event.eventId != eventId) {
            continue;
        }
        const auto release =
            findRows<UserJewelEventModel>(UserJewelEventModel::JewelEventId == event.uniqueId)
                .first();
        if (!release || release->releaseCount < event.releaseLimit ||
            (release->startAt->timeStamp() <= now + kJewelClockTolerance &&
             now < release->startAt->timeStamp() + event.releaseSecond)) {
            return CHALLENGE_STATE_OPEN;
        }
        state = CHALLENGE_STATE_RELEASES_USED;
    }
    return state;
}
