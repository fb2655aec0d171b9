#pragma once

#include "db/master/MstVinclaAllianceRankMap.h"
#include "db/models/Rows.h"

// Which group of conditions a raid has for its ranks.
class MstVinclaAllianceRankMapModel : public masterdb9::MstVinclaAllianceRankMap {
public:
    using MstVinclaAllianceRankMap::MstVinclaAllianceRankMap;

    // 0 for none.
    static int getConditionGroupId(int eventId) {
        return findRows<MstVinclaAllianceRankMap>(VinclaBattleEventId == eventId)
            .first(&MstVinclaAllianceRankMap::conditionGroup, 0);
    }
};
