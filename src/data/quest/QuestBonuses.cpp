/*
 * Finds the bonus that applies now to a quest, an area or an event of the board game. Schedules
 * say when and where a bonus runs and point by id to a MstBonusEvent row with its icons and link;
 * a BonusInfo joins the two. QuestBonuses reads the running schedules of an area once, in its
 * constructor, and its searches go through them in that order.
 */
#include "data/quest/QuestBonuses.h"

#include "data/quest/RunningEvents.h"
#include "db/master/MstBonusEvent.h"
#include "db/master/MstBonusMapGameEventSchedule.h"
#include "db/models/MasterTable.h"
#include "db/models/Rows.h"
#include "framework/core/UtilityForDateTime.h"

using masterdb4::MstBonusEventSchedule;
using masterdb9::MstBonusEvent;

// Null for one that is switched off.
static const MstBonusEvent* bonusEvent(int bonusId) {
    static MasterTable<MstBonusEvent, &MstBonusEvent::bonusId> table;
    for (const MstBonusEvent& event : table.of(bonusId)) {
        if (event.enable > 0) {
            return &event;
        }
    }
    return nullptr;
}

template <class IsMeant>
static std::optional<BonusInfo> findFirst(const std::vector<MstBonusEventSchedule>& schedules,
                                          const IsMeant& isMeant) {
    for (const MstBonusEventSchedule& schedule : schedules) {
        const MstBonusEvent* const event =
            isMeant(schedule) ? bonusEvent(schedule.bonusId) : nullptr;
        // A schedule whose bonus is switched off is passed over, so an older one behind it can
        // still be found.
        if (event) {
            return BonusInfo{
                event->bonusId,
                scheduleFinish(schedule.finishDate, schedule.finishTime, schedule.dayOfWeek),
                event->iconFileName,
                event->miniIconFileName,
                event->linkUrl,
                schedule.heightRate};
        }
    }
    return std::nullopt;
}

// The time is tested once, here: an object that is kept misses bonuses that begin or end later.
// The date sorts first, and the time only decides within a day.
QuestBonuses::QuestBonuses(int areaId)
    : m_schedules(findRows<Schedule>(Schedule::AreaId == areaId &&
                                     isRunning<Schedule>(UtilityForDateTime::getCurrentSecond()))
                      .orderByDescending(Schedule::StartDate)
                      .orderByDescending(Schedule::StartTime)
                      .all()) {}

std::optional<BonusInfo> QuestBonuses::find(int questId, const std::string& eventType) const {
    const auto findOf = [&](const std::string& type) {
        return findFirst(m_schedules, [&](const Schedule& schedule) {
            // A questId below 0 in the schedule stands for all quests of the area.
            return (schedule.questId < 0 || schedule.questId == questId) &&
                   schedule.eventType.value() == type;
        });
    };
    const auto own = findOf(eventType);
    return own || eventType.empty() ? own : findOf("");
}

std::optional<BonusInfo> QuestBonuses::findAny() const {
    return findFirst(m_schedules, [](const Schedule&) { return true; });
}

std::optional<BonusInfo> findBoardGameBonus(int64_t eventId) {
    using Schedule = masterdb5::MstBonusMapGameEventSchedule;
    const auto schedules =
        findRows<Schedule>(Schedule::MapGameEventId == eventId &&
                           isRunning<Schedule>(UtilityForDateTime::getCurrentSecond()))
            .all();
    // No order is asked for, so of several schedules the first row with an enabled bonus counts.
    // heightRate keeps its default of 0.
    for (const Schedule& schedule : schedules) {
        if (const MstBonusEvent* const event = bonusEvent(schedule.bonusEventId)) {
            return BonusInfo{
                event->bonusId,
                scheduleFinish(schedule.finishDate, schedule.finishTime, schedule.dayOfWeek),
                event->iconFileName, event->miniIconFileName, event->linkUrl};
        }
    }
    return std::nullopt;
}
