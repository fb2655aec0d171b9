/*
 * Looks up the conditions for alliance ranks, which are kept in groups: a group holds conditions
 * for its ranks, and a rank id picks one out of it.
 */
#pragma once

#include "db/master/MstVinclaAllianceRankCondition.h"
#include "db/models/Rows.h"

// The places in a raid's ranking that give an alliance a rank.
class MstVinclaAllianceRankConditionModel : public masterdb9::MstVinclaAllianceRankCondition {
public:
    using MstVinclaAllianceRankCondition::MstVinclaAllianceRankCondition;

    // Needs both ids to match and is empty when the group has no such rank.
    static std::optional<MstVinclaAllianceRankConditionModel> createConditionModel(
        int64_t conditionGroup, int64_t rankId) {
        return findRows<MstVinclaAllianceRankConditionModel>(ConditionGroup == conditionGroup &&
                                                             VinclaAllianceRankId == rankId)
            .first();
    }
    // Asks for no order of its rows.
    static std::vector<MstVinclaAllianceRankConditionModel> getConditionModels(
        int64_t conditionGroup) {
        return findRows<MstVinclaAllianceRankConditionModel>(ConditionGroup == conditionGroup)
            .all();
    }
};
