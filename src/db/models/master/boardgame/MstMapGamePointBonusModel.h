#pragma once

#include "db/master/MstMapGamePointBonus.h"
#include "db/models/Rows.h"

// What the points of a league give. One bonus of each is picked out.
class MstMapGamePointBonusModel : public masterdb5::MstMapGamePointBonus {
public:
    using MstMapGamePointBonus::MstMapGamePointBonus;

    static std::vector<MstMapGamePointBonusModel> getTotalPointBonuses(int pointId) {
        return findRows<MstMapGamePointBonusModel>(MapGameTotalPointId == pointId)
            .orderByDescending(Pickup)
            .all();
    }
    static std::optional<MstMapGamePointBonusModel> createTotalPointMainBonusModel(int pointId) {
        return findRows<MstMapGamePointBonusModel>(MapGameTotalPointId == pointId && Pickup == true)
            .first();
    }
};
