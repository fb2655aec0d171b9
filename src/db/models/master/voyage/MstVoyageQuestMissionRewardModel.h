/*
 * Finds the rewards of voyage quest missions by reward id, by quest, or by quest and level, each
 * time as a vector that is empty when nothing matches.
 */
#pragma once

#include "db/master/MstVoyageQuestMissionReward.h"
#include "db/models/Rows.h"

// What a mission level of a voyage quest gives.
class MstVoyageQuestMissionRewardModel : public masterdb9::MstVoyageQuestMissionReward {
public:
    using MstVoyageQuestMissionReward::MstVoyageQuestMissionReward;
    using Models = std::vector<MstVoyageQuestMissionRewardModel>;

    static Models getVoyageQuestMissionRewardModels(const std::vector<int64_t>& rewardIds) {
        return findRows<MstVoyageQuestMissionRewardModel>(ServerId.in(rewardIds)).all();
    }
    static Models getVoyageQuestMissionRewardModels(int questId) {
        return findRows<MstVoyageQuestMissionRewardModel>(QuestId == questId).all();
    }
    // Only rewards of exactly this level come back; those of lower levels need calls of their own.
    static Models getVoyageQuestMissionRewardModels(int questId, int level) {
        return findRows<MstVoyageQuestMissionRewardModel>(QuestId == questId && Level == level)
            .all();
    }
};
