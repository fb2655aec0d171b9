#pragma once

#include "db/master/MstMapGamePoint.h"
#include "db/models/Rows.h"

// The points to reach in a league, the highest first.
class MstMapGamePointModel : public masterdb5::MstMapGamePoint {
public:
    using MstMapGamePoint::MstMapGamePoint;

    static std::vector<MstMapGamePointModel> getTotalPoints(int leagueId) {
        return findRows<MstMapGamePointModel>(MapGameLeagueId == leagueId)
            .orderByDescending(TargetPoint)
            .all();
    }
};
