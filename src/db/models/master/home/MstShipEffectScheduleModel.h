#pragma once

#include "db/master/MstShipEffectSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When a ship has the effect of another level.
class MstShipEffectScheduleModel : public masterdb9::MstShipEffectSchedule {
public:
    using MstShipEffectSchedule::MstShipEffectSchedule;

    static std::optional<MstShipEffectScheduleModel> getCurrentSchedule(int64_t shipId) {
        return findRows<MstShipEffectScheduleModel>(
                   isScheduled<MstShipEffectSchedule>(Clock::wallSeconds()) && ShipId == shipId)
            .first();
    }
};
