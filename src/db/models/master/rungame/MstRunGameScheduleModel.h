#pragma once

#include "db/master/MstRunGameSchedule.h"
#include "db/models/Rows.h"

// How long the stages of the run mini-game are open.
class MstRunGameScheduleModel : public masterdb9::MstRunGameSchedule {
public:
    using MstRunGameSchedule::MstRunGameSchedule;

    // -1 for an unknown schedule, so that its stages never open.
    static int getPlayableHours(int64_t scheduleId) {
        return findRows<MstRunGameSchedule>(ServerId == scheduleId)
            .first(&MstRunGameSchedule::playableHours, -1);
    }
};
