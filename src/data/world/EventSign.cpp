/*
 * Makes the signs that stand at areas while events run, with the countdowns that belong to them.
 * findEvents() gathers the events and their times from the colosseum's schedule and the running
 * event schedules. getEventSignList() goes from those events to their signs, asks once per area
 * whether there is a new quest, and attaches a countdown for each event with an end and a picture
 * for it. LimitTimeAttention turns such an end into text when it is asked.
 */
#include "data/world/EventSign.h"

#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/quest/QuestLister.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstEventSign.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"

using masterdb3::MstEventQuestRelation;
using masterdb3::MstQuest;
using masterdb9::MstEventSign;
using Schedule = MstEventScheduleModel;

namespace {

// Whether the player may still play one of its quests.
bool isEventQuestsAvailable(int eventId) {
    const std::vector<int> questIds =
        findRows<MstEventQuestRelation>(MstEventQuestRelation::EventId == eventId &&
                                        MstEventQuestRelation::Enable > 0)
            .all(&MstEventQuestRelation::questId);
    std::map<int, UserQuestModel> records;
    for (const auto& record :
         findRows<UserQuestModel>(UserQuestModel::QuestId.in(questIds)).all()) {
        records.emplace(record.questId, record);
    }
    // A quest without a record hasn't reached any limit, so the event is available. Past this
    // point each id has a record, which records.at() below relies on. An event without quests ends
    // up as not available.
    if (std::ranges::any_of(questIds, [&](int questId) { return !records.contains(questId); })) {
        return true;
    }
    return std::ranges::any_of(
        findRows<MstQuest>(MstQuest::QuestId.in(questIds)).all(), [&](const MstQuest& quest) {
            return QuestDataManager::isQuestClearLimitOk(quest, records.at(quest.questId));
        });
}

struct Times {
    // Below 0 means not known; an event without a finish gets no countdown.
    int64_t start = -1;
    int64_t finish = -1;
};

// Of each event that has a sign. Of a running schedule and one that follows the first counts.
std::map<int, Times> findEvents(EventLimits& limits) {
    constexpr int kDay = 86400;
    std::map<int, Times> colosseum;
    if (const auto schedule = ColosseumScheduleManager::getInstance().createNowSchedule()) {
        for (const ColosseumGroup& group : schedule->groups) {
            colosseum[static_cast<int>(group.eventId)] = {schedule->startTime, schedule->endTime};
        }
    }
    std::map<int, Times> events;
    for (const auto& [eventId, times] : colosseum) {
        // Enters the colosseum's events without times. Being in the map already, they skip the
        // check of limits and quests in the next loop.
        events[eventId];
    }
    for (const Schedule& schedule : getAllRunningSchedules(kDay)) {
        const int eventId = schedule.eventId;
        if (!events.contains(eventId) &&
            (limits.isReached(eventId) || !isEventQuestsAvailable(eventId))) {
            continue;
        }
        Times& times = events[eventId];
        // A schedule with neither weekday nor finish runs on without end. Its event still gets a
        // sign, but the times stay at -1.
        if (schedule.dayOfWeek >= 0 || schedule.finishDate >= 0 || schedule.finishTime >= 0) {
            times = {schedule.getStartTime(), schedule.getFinishTime()};
        }
    }
    for (const auto& [eventId, times] : colosseum) {
        // The colosseum's own times fill in only where no event schedule has given a start.
        if (events[eventId].start < 0) {
            events[eventId] = times;
        }
    }
    return events;
}

}  // namespace

std::string LimitTimeAttention::getLimitTime() const {
    constexpr int kMostHours = 99;
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    // Before the start there is no text; after the finish it stays at "00:00".
    if (now < startTime) {
        return "";
    }
    // Seconds are cut off: 7325 seconds left are 122 minutes, shown as "02:02". From 100 hours on
    // the hours no longer fit, so 100 hours and 5 minutes give "**:05".
    const int64_t minutes = std::max<int64_t>(finishTime - now, 0) / 60;
    const int64_t hours = minutes / 60;
    return (hours > kMostHours ? "**" : formatText("%02lld", hours)) +
           formatText(":%02lld", minutes % 60);
}

std::vector<EventSign> EventSign::getEventSignList() {
    // One object serves both the search for events and the listers of all areas below.
    EventLimits limits;
    const std::map<int, Times> times = findEvents(limits);
    std::vector<int> eventIds;
    for (const auto& [eventId, time] : times) {
        eventIds.push_back(eventId);
    }
    const auto events = findRows<MstEventModel>(MstEventModel::EventId.in(eventIds)).all();
    std::vector<int> signIds;
    for (const MstEventModel& event : events) {
        signIds.push_back(event.signId);
    }

    std::vector<EventSign> signs;
    std::map<int, bool> hasNewByArea;
    for (const MstEventSign& row : findRows<MstEventSign>(MstEventSign::SignId.in(signIds))
                                       .orderBy(MstEventSign::Priority)
                                       .all()) {
        // Several signs may stand in one area. The lister runs for the first of them, and the
        // others take its answer from the map.
        const auto [hasNew, isFirst] = hasNewByArea.try_emplace(row.areaId);
        if (isFirst) {
            hasNew->second = QuestLister(row.areaId, limits).hasNewQuest();
        }
        EventSign sign{row.signId, row.areaId, row.fileName, {}, hasNew->second};
        for (const MstEventModel& event : events) {
            // The events were fetched by the keys of this map, so each has its entry.
            const Times& time = times.at(event.eventId);
            // Events can share a sign, which then gets a countdown for each that qualifies. One
            // without any countdown is listed all the same.
            if (event.signId == sign.signId && !event.limitTimeFileName->empty() &&
                time.finish >= 0) {
                sign.limitTimeAttentions.push_back(
                    {event.limitTimeFileName, time.start, time.finish});
            }
        }
        signs.push_back(std::move(sign));
    }
    return signs;
}
