#pragma once

#include "db/master/MstMapGameSquareGrowthGroup.h"
#include "db/models/Rows.h"

// How the growing squares of the board game grow.
class MstMapGameSquareGrowthGroupModel : public masterdb5::MstMapGameSquareGrowthGroup {
public:
    using MstMapGameSquareGrowthGroup::MstMapGameSquareGrowthGroup;

    static std::optional<MstMapGameSquareGrowthGroupModel> createModel(int64_t groupId) {
        return findRows<MstMapGameSquareGrowthGroupModel>(ServerId == groupId).first();
    }
};
