/*
 * Tells whether a bonus of a given type is running. The server's name for a type is first turned
 * into the enum, and inBonus then looks for a scheduled row with that number.
 */
#pragma once

#include <string_view>

#include "db/master/MstBonusSchedule.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When bonuses run.
class MstBonusScheduleModel : public masterdb9::MstBonusSchedule {
public:
    using MstBonusSchedule::MstBonusSchedule;

    enum BONUS_SCHEDULE_TYPE {
        // These numbers are compared with the bonusType column, so they must stay equal to the
        // values in the table.
        BONUS_SCHEDULE_TYPE_NONE = 0,
        BONUS_SCHEDULE_TYPE_SNS_CAMPAIGN_REWARD = 1,
    };

    static BONUS_SCHEDULE_TYPE getBonusScheduleTypeWithString(std::string_view text) {
        return text == "SnsCampaignReward" ? BONUS_SCHEDULE_TYPE_SNS_CAMPAIGN_REWARD
                                           : BONUS_SCHEDULE_TYPE_NONE;
    }
    static bool inBonus(BONUS_SCHEDULE_TYPE type, int64_t now) {
        return findRows<MstBonusSchedule>(BonusType == int(type) &&
                                          isScheduled<MstBonusSchedule>(now))
            .isExist();
    }
};
