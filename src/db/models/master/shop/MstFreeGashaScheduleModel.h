/*
 * Finds free draws by schedule. The lookups that take a moment filter with isScheduled(), so they
 * return running schedules only, for any gacha or for a given one. A single lookup is empty when
 * nothing matches, a list has no entries.
 */
#pragma once

#include "db/master/MstFreeGashaSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When gachas can be drawn for nothing.
class MstFreeGashaScheduleModel : public masterdb6::MstFreeGashaSchedule {
public:
    using MstFreeGashaSchedule::MstFreeGashaSchedule;

    // No order is set, so callers can't count on which one they get while several run.
    static std::optional<MstFreeGashaScheduleModel> createCurrentFreeGashaSchedule(int64_t now) {
        return findRows<MstFreeGashaScheduleModel>(isScheduled<MstFreeGashaSchedule>(now)).first();
    }
    static std::vector<MstFreeGashaScheduleModel> createCurrentFreeGashaSchedules(int64_t now) {
        return findRows<MstFreeGashaScheduleModel>(isScheduled<MstFreeGashaSchedule>(now)).all();
    }
    static std::optional<MstFreeGashaScheduleModel> createAvailableFreeGashaSchedule(
        int64_t now, int64_t gashaId) {
        return findRows<MstFreeGashaScheduleModel>(isScheduled<MstFreeGashaSchedule>(now) &&
                                                   GashaId == gashaId)
            .first();
    }
    // Whether it runs now or not.
    static std::optional<MstFreeGashaScheduleModel> createBeginnerFreeGashaSchedule(
        int64_t scheduleId) {
        return findRows<MstFreeGashaScheduleModel>(UniqueId == scheduleId).first();
    }

    // Anything from 10 draws up counts: 9 gives false, 10 and 11 give true.
    bool isFree10Gasha() const { return tryCount >= 10; }
    const std::string& getAppealSsdFileName() const { return bandSsdFileName; }
};
