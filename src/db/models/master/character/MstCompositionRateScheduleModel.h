/*
 * Finds a schedule that runs at the given time, as isScheduled tests it. The optional is empty
 * when none runs, and of several only the first counts.
 */
#pragma once

#include "db/master/MstCompositionRateSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When powering up characters pays off better.
class MstCompositionRateScheduleModel : public masterdb6::MstCompositionRateSchedule {
public:
    using MstCompositionRateSchedule::MstCompositionRateSchedule;

    static std::optional<MstCompositionRateScheduleModel> getCurrentSchedule(int64_t now) {
        return findRows<MstCompositionRateScheduleModel>(
                   isScheduled<MstCompositionRateSchedule>(now))
            .first();
    }
};
