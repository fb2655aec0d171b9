/*
 * Finds the schedule that applies to a ship at a given moment, or nothing.
 */
#pragma once

#include "db/master/MstShipEffectSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When a ship has the effect of another level.
class MstShipEffectScheduleModel : public masterdb9::MstShipEffectSchedule {
public:
    using MstShipEffectSchedule::MstShipEffectSchedule;

    static std::optional<MstShipEffectScheduleModel> getCurrentSchedule(int64_t shipId,
                                                                        int64_t now) {
        // No order or priority is set, so when two schedules of a ship overlap, whichever row the
        // query returns first decides the effect.
        return findRows<MstShipEffectScheduleModel>(isScheduled<MstShipEffectSchedule>(now) &&
                                                    ShipId == shipId)
            .first();
    }
};
