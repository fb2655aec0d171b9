/*
 * Works out when the colosseum is open. begunSchedules narrows the table down by date, and
 * createOpenedColosseumSchedule then finds the day whose opening hours contain the moment.
 * createNowSchedule chooses one open schedule and loads its floors, while
 * createWithinPeriodSchedule gives whole periods and leaves the floors empty.
 */
#include "db/models/master/colosseum/MstColosseumScheduleModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/colosseum/MstColosseumGroupModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/PackedDate.h"

using Model = MstColosseumScheduleModel;

static constexpr int kDay = 86400;
static constexpr int kLastSecond = 235959;

// Takes schedules that have started by now and finish on lastDate or later. The opening time
// matters on the first day alone.
static std::vector<Model> begunSchedules(int64_t now, int lastDate) {
    const int date = packedDate(now);
    return findRows<Model>((Model::StartDate < date ||
                            (Model::StartDate == date && Model::OpenTime <= packedTime(now))) &&
                           Model::FinishDate >= lastDate)
        .all();
}

std::optional<ColosseumSchedule> Model::createNowSchedule(
    const std::vector<int64_t>& displayableScheduleIds, int64_t now) {
    std::optional<ColosseumSchedule> earliest;
    // The last night may go on after midnight.
    for (const Model& schedule : begunSchedules(now, packedDate(now - kDay))) {
        auto opened = schedule.createOpenedColosseumSchedule(now);
        // Among the open schedules that may be shown, the one that opened first wins; on a tie the
        // first one found stays.
        if (opened && std::ranges::count(displayableScheduleIds, opened->id) &&
            (!earliest || opened->startTime < earliest->startTime)) {
            earliest = std::move(opened);
        }
    }
    if (earliest) {
        // Loaded for the chosen schedule alone, as this takes several queries.
        earliest->groups = MstColosseumGroupModel::getBossGroups(earliest->id);
    }
    return earliest;
}

std::vector<ColosseumSchedule> Model::createWithinPeriodSchedule(int64_t now) {
    std::vector<ColosseumSchedule> periods;
    for (const Model& schedule : begunSchedules(now, packedDate(now))) {
        // Runs from midnight of the first day to 23:59:59 of the last, whatever the daily hours.
        periods.push_back({schedule.uniqueId, packedMoment(schedule.startDate, 0),
                           packedMoment(schedule.finishDate, kLastSecond)});
    }
    std::ranges::stable_sort(periods, {}, &ColosseumSchedule::startTime);
    return periods;
}

std::optional<ColosseumSchedule> Model::createOpenedColosseumSchedule(int64_t now) const {
    const int64_t last = packedMoment(finishDate, kLastSecond);
    for (int64_t day = packedMoment(startDate, 0); day < last && day <= now; day += kDay) {
        const int limit = getLimitTimestampInDay(lussetBase::util::LTDateTime(day).wday());
        const int64_t open = day + packedSeconds(openTime);
        // The closing time may fall on the next day: with an opening at 20:00 and a limit of 18000
        // seconds it is 01:00, so at 00:30 the previous day still matches. A negative limit means
        // closed that day. Both ends count as open.
        if (limit >= 0 && open <= now && now <= open + limit) {
            return ColosseumSchedule{uniqueId, open, open + limit};
        }
    }
    return std::nullopt;
}

int Model::getLimitTimestampInDay(int dayOfWeek) const {
    switch (dayOfWeek) {
    case 0: return wdaySunLimitTimestamp;
    case 1: return wdayMonLimitTimestamp;
    case 2: return wdayTueLimitTimestamp;
    case 3: return wdayWedLimitTimestamp;
    case 4: return wdayThuLimitTimestamp;
    case 5: return wdayFriLimitTimestamp;
    case 6: return wdaySatLimitTimestamp;
    default: return -1;
    }
}
