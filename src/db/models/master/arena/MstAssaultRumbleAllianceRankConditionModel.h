/*
 * Finds the condition for one rank within a group of conditions, and gives nothing when the group
 * has none for it.
 */
#pragma once

#include "db/master/MstAssaultRumbleAllianceRankCondition.h"
#include "db/models/Rows.h"

// The places in the ranking that give an alliance a rank.
class MstAssaultRumbleAllianceRankConditionModel
    : public masterdb10::MstAssaultRumbleAllianceRankCondition {
public:
    using MstAssaultRumbleAllianceRankCondition::MstAssaultRumbleAllianceRankCondition;

    static std::optional<MstAssaultRumbleAllianceRankConditionModel> createConditionModel(
        int64_t conditionGroup, int64_t rankId) {
        // The group for an event can be had from
        // MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId().
        return findRows<MstAssaultRumbleAllianceRankConditionModel>(
                   ConditionGroup == conditionGroup && AssaultRumbleAllianceRankId == rankId)
            .first();
    }
};
