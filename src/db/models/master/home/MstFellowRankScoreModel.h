#pragma once

#include "db/master/MstFellowRankScore.h"
#include "db/models/Rows.h"

// The scores to reach in a ranking among friends. Those with a rank in it are bonuses.
class MstFellowRankScoreModel : public masterdb9::MstFellowRankScore {
public:
    using MstFellowRankScore::MstFellowRankScore;

    static std::optional<MstFellowRankScoreModel> queryById(int64_t scoreId) {
        return findRows<MstFellowRankScoreModel>(ServerId == scoreId).first();
    }
    static std::vector<MstFellowRankScoreModel> queryByFellowRankId(int64_t fellowRankId) {
        return findRows<MstFellowRankScoreModel>(FellowRankId == fellowRankId).all();
    }
    static std::vector<MstFellowRankScoreModel> queryExceptBonuskById(int64_t fellowRankId) {
        return findRows<MstFellowRankScoreModel>(FellowRankId == fellowRankId && BonusRank != -1)
            .all();
    }
};
