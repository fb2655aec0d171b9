/*
 * Finds the exchange schedule that runs at a given time, and reads from it the characters that
 * earn more. Without a running schedule the optional is empty, so callers have to test it before
 * they ask for the characters.
 */
#pragma once

#include "db/master/MstExtraditionRateSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "framework/json/JsonText.h"

// When certain characters earn more at the item exchange.
class MstExtraditionRateScheduleModel : public masterdb9::MstExtraditionRateSchedule {
public:
    using MstExtraditionRateSchedule::MstExtraditionRateSchedule;

    static std::optional<MstExtraditionRateScheduleModel> getCurrentSchedule(int64_t now) {
        return findRows<MstExtraditionRateScheduleModel>(
                   isScheduled<MstExtraditionRateSchedule>(now))
            .first();
    }
    std::vector<int64_t> getBonusAppliedCharacterIds() const {
        return rizud::alt_json::readIds(characterIdsJson);
    }
};
