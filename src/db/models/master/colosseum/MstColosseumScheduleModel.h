#pragma once

#include <optional>
#include <vector>

#include "db/master/MstColosseumSchedule.h"
#include "db/models/master/colosseum/ColosseumSchedule.h"

// The days on which the colosseum opens, and for how long on each day of the week.
class MstColosseumScheduleModel : public masterdb8::MstColosseumSchedule {
public:
    using MstColosseumSchedule::MstColosseumSchedule;

    // What is open now with its floors, of the schedules that the server lets be shown.
    static std::optional<ColosseumSchedule> createNowSchedule(
        const std::vector<int64_t>& displayableScheduleIds, int64_t now);
    // The whole periods that have begun, earliest first.
    static std::vector<ColosseumSchedule> createWithinPeriodSchedule(int64_t now);

    // The opening of one day that holds a moment.
    std::optional<ColosseumSchedule> createOpenedColosseumSchedule(int64_t now) const;
    // In seconds; negative on days when it stays closed.
    int getLimitTimestampInDay(int dayOfWeek) const;
};
