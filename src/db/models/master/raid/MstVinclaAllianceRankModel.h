/*
 * Finds an alliance rank by the id that the server has for it.
 */
#pragma once

#include "db/master/MstVinclaAllianceRank.h"
#include "db/models/Rows.h"

// The ranks of alliances in raids.
class MstVinclaAllianceRankModel : public masterdb9::MstVinclaAllianceRank {
public:
    using MstVinclaAllianceRank::MstVinclaAllianceRank;

    // Empty for an unknown id, so check before use.
    static std::optional<MstVinclaAllianceRankModel> createVinclaAllianceRankModel(int64_t rankId) {
        return findRows<MstVinclaAllianceRankModel>(ServerId == rankId).first();
    }
};
