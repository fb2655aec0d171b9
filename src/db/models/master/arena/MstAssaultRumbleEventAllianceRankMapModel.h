#pragma once

#include "db/master/MstAssaultRumbleEventAllianceRankMap.h"
#include "db/models/Rows.h"

// Which group of conditions an alliance arena event has for its ranks.
class MstAssaultRumbleEventAllianceRankMapModel
    : public masterdb10::MstAssaultRumbleEventAllianceRankMap {
public:
    using MstAssaultRumbleEventAllianceRankMap::MstAssaultRumbleEventAllianceRankMap;

    // 0 for none.
    static int getConditionGroupId(int64_t eventId) {
        return findRows<MstAssaultRumbleEventAllianceRankMap>(AssaultRumbleEventId == eventId)
            .first(&MstAssaultRumbleEventAllianceRankMap::conditionGroup, 0);
    }
};
