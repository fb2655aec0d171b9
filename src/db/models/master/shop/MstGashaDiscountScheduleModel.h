/*
 * Finds discounts by schedule. The lookups by moment share the isScheduled() filter and differ in
 * whether they take one row, all rows or one row of a given gacha; the lookup by id leaves the
 * filter out.
 */
#pragma once

#include "db/master/MstGashaDiscountSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When gachas cost less.
class MstGashaDiscountScheduleModel : public masterdb6::MstGashaDiscountSchedule {
public:
    using MstGashaDiscountSchedule::MstGashaDiscountSchedule;

    // Takes one of the running discounts without an order or a gacha to choose by.
    static std::optional<MstGashaDiscountScheduleModel> createCurrentGashaDiscountSchedule(
        int64_t now) {
        return findRows<MstGashaDiscountScheduleModel>(isScheduled<MstGashaDiscountSchedule>(now))
            .first();
    }
    static std::vector<MstGashaDiscountScheduleModel> createCurrentGashaDiscountSchedules(
        int64_t now) {
        return findRows<MstGashaDiscountScheduleModel>(isScheduled<MstGashaDiscountSchedule>(now))
            .all();
    }
    // Empty both when the gacha has no discount and when its discount isn't running at that
    // moment.
    static std::optional<MstGashaDiscountScheduleModel> createAvailableDiscountSchedule(
        int64_t now, int64_t gashaId) {
        return findRows<MstGashaDiscountScheduleModel>(isScheduled<MstGashaDiscountSchedule>(now) &&
                                                       GashaId == gashaId)
            .first();
    }
    // Whether it runs now or not.
    static std::optional<MstGashaDiscountScheduleModel> createModelFromId(int64_t scheduleId) {
        return findRows<MstGashaDiscountScheduleModel>(UniqueId == scheduleId).first();
    }
};
