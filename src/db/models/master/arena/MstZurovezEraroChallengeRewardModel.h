/*
 * Lists the challenge rewards of one arena season, matched by the season's id.
 */
#pragma once

#include "db/master/MstZurovezEraroChallengeReward.h"
#include "db/models/Rows.h"

// What the challenges of an arena season give.
class MstZurovezEraroChallengeRewardModel : public masterdb10::MstZurovezEraroChallengeReward {
public:
    using MstZurovezEraroChallengeReward::MstZurovezEraroChallengeReward;

    static std::vector<MstZurovezEraroChallengeRewardModel> getChallengeRewards(int seasonId) {
        // The query asks for no order, so callers must not rely on one.
        return findRows<MstZurovezEraroChallengeRewardModel>(ZurovezEraroId == seasonId).all();
    }
};
