#pragma once

#include "db/master/MstRunGameRankCondition.h"
#include "db/models/Rows.h"

// The places that give a rank of the run mini-game.
class MstRunGameRankConditionModel : public masterdb9::MstRunGameRankCondition {
public:
    using MstRunGameRankCondition::MstRunGameRankCondition;

    static std::vector<MstRunGameRankConditionModel> getRankCondition(int conditionGroup) {
        return findRows<MstRunGameRankConditionModel>(ConditionGroup == conditionGroup).all();
    }
};
