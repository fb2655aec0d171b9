/*
 * Finds the first row that matches both a growth group and a level. A level without a row of its
 * own gives an empty optional, not the nearest level.
 */
#pragma once

#include "db/master/MstMapGameSquareGrowth.h"
#include "db/models/Rows.h"

// What a growing square looks like at a level.
class MstMapGameSquareGrowthModel : public masterdb5::MstMapGameSquareGrowth {
public:
    using MstMapGameSquareGrowth::MstMapGameSquareGrowth;

    static std::optional<MstMapGameSquareGrowthModel> createModel(int64_t groupId, int level) {
        return findRows<MstMapGameSquareGrowthModel>(MapGameSquareGrowthGroupId == groupId &&
                                                     Level == level)
            .first();
    }
};
