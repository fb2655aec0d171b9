#pragma once

#include <map>
#include <vector>

#include "db/models/master/event/MstEventScheduleModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/PackedDate.h"

// Rows of a schedule that run at a moment: between two dates, at certain hours, on one day of the
// week. What is not set (negative) leaves that side open; the first and the last second belong to
// it. "startsBy" also finds what begins until then.
template <class Row>
litesql::Expr isRunning(int64_t now, int64_t startsBy) {
    const int startDate = packedDate(startsBy);
    const int finishDate = packedDate(now);
    const litesql::Expr hasStarted =
        (Row::StartDate >= 0 && Row::StartDate < startDate) ||
        ((Row::StartDate < 0 || Row::StartDate == startDate) &&
         (Row::StartTime < 0 || Row::StartTime <= packedTime(startsBy)));
    const litesql::Expr isNotOver = Row::FinishDate > finishDate ||
                                    ((Row::FinishDate < 0 || Row::FinishDate == finishDate) &&
                                     (Row::FinishTime < 0 || Row::FinishTime >= packedTime(now)));
    const int today = lussetBase::util::LTDateTime(now).wday();
    const litesql::Expr isNow =
        hasStarted && isNotOver && (Row::DayOfWeek < 0 || Row::DayOfWeek == today);
    if constexpr (requires { Row::Enable; }) {
        return isNow && Row::Enable > 0;
    } else {
        return isNow;
    }
}
template <class Row>
litesql::Expr isRunning(int64_t now) {
    return isRunning<Row>(now, now);
}

// The schedules by which events run for the player now, or begin within some seconds. The one that
// began last comes first.
std::vector<MstEventScheduleModel> getRunningSchedules(const std::vector<int>& eventIds);
std::vector<MstEventScheduleModel> getAllRunningSchedules(int64_t secondsAhead = 0);
// Whether they run or not, as long as they are meant for the player.
std::vector<MstEventScheduleModel> getOwnSchedules(const std::vector<int>& eventIds);

// What keeps the player from events that run. Each event is looked at once.
class EventLimits {
public:
    EventLimits();

    bool hasEventQuests() const { return m_hasEventQuests; }
    bool hasChallengeQuests() const { return m_hasChallengeQuests; }
    // He has come far enough for events of its sort.
    bool isUnlocked(int eventId) const;
    // He has cleared it as often as he may.
    bool isReached(int eventId);

private:
    const bool m_hasEventQuests;
    const bool m_hasChallengeQuests;
    std::map<int, bool> m_isReached;
};

// Events that were opened for a time, as for jewels: which quests they bring.
struct QuestRelease {
    int eventId = -1;
    int64_t finishTime = 0;
};
using QuestReleases = std::map<int, QuestRelease>;
// "finishTimes" has the end of each event by its id.
QuestReleases getQuestsOf(const std::map<int64_t, int64_t>& finishTimes);
// By so many seconds the clocks of the server and the device may differ for these.
constexpr int kJewelClockTolerance = 300;
QuestReleases getJewelReleases();
