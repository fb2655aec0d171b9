/*
 * Lists the rewards for ranking places in one type of stage of an arena season.
 */
#pragma once

#include "db/master/MstZurovezEraroStageRankingReward.h"
#include "db/models/Rows.h"

// What places in the ranking of an arena stage give.
class MstZurovezEraroStageRankingRewardModel
    : public masterdb10::MstZurovezEraroStageRankingReward {
public:
    using MstZurovezEraroStageRankingReward::MstZurovezEraroStageRankingReward;

    static std::vector<MstZurovezEraroStageRankingRewardModel> getStageRankingRewards(
        int seasonId, const std::string& stageType) {
        // The type is compared as text, so it has to match what the table holds; otherwise the
        // list is empty.
        return findRows<MstZurovezEraroStageRankingRewardModel>(ZurovezEraroId == seasonId &&
                                                                ZurovezEraroStageType == stageType)
            .all();
    }
};
