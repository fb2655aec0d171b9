/*
 * Tells whether any of several events can be played, and if not, what is in the way. of() tries
 * the schedules first and turns to the jewel offers only when none is open. The offers are read
 * once at construction, so releases used later don't show in an existing object.
 */
#include "scenes/growth/EventStates.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "framework/core/UtilityForDateTime.h"

// Open if one event is, otherwise what is in the way of the last one.
template <class StateOf>
static CHALLENGE_STATE lastOrOpen(const std::vector<int>& eventIds, const StateOf& stateOf) {
    // An empty list stays unknown. Without an open event the last id decides: closed, then locked
    // gives locked.
    CHALLENGE_STATE state = CHALLENGE_STATE_UNKNOWN;
    for (const int eventId : eventIds) {
        state = stateOf(eventId);
        if (state == CHALLENGE_STATE_OPEN) {
            break;
        }
    }
    return state;
}

// The player has opened it, and its time isn't over.
static bool isReleased(const JewelOffer& offer) {
    // The tolerance lets a release count whose start is still slightly ahead of this clock. The
    // end is exact: a start at 1000 with 600 seconds holds at 1599 and not at 1600.
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    return std::ranges::any_of(
        findRows<UserJewelEventModel>(UserJewelEventModel::JewelEventId == offer.jewelEventId)
            .all(),
        [&](const UserJewelEventModel& release) {
            const int64_t start = release.startAt->timeStamp();
            return start <= now + kJewelClockTolerance && now < start + offer.seconds;
        });
}

EventStates::EventStates() : m_offers(getJewelOffers()) {}

CHALLENGE_STATE EventStates::of(const std::vector<int>& eventIds) const {
    const CHALLENGE_STATE scheduled =
        lastOrOpen(eventIds, [this](int eventId) { return bySchedule(eventId); });
    // std::max compares the enum's values, so the order of CHALLENGE_STATE decides which of the
    // two answers is given.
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
    // The order of the tests is the order of precedence: a lock hides a missing schedule, and the
    // limit counts only while a schedule runs.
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
    // An event without a category is treated as a challenge and needs both kinds of quests
    // unlocked.
    const bool isChallenge = category.empty() || category == MstEventModel::CATEGORY_CHALLANGE;
    if (!m_limits.hasEventQuests() || (isChallenge && !m_limits.hasChallengeQuests())) {
        return CHALLENGE_STATE_LOCKED;
    }
    // Stays closed if no offer names the event. A used-up offer doesn't end the search, as a later
    // one may still be open.
    CHALLENGE_STATE state = CHALLENGE_STATE_CLOSED;
    for (const JewelOffer& offer : m_offers) {
        if (offer.eventId != eventId) {
            continue;
        }
        // A release that is left counts as open, even before the player has spent it.
        if (offer.releasesLeft > 0 || isReleased(offer)) {
            return CHALLENGE_STATE_OPEN;
        }
        state = CHALLENGE_STATE_RELEASES_USED;
    }
    return state;
}
