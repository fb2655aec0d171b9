/*
 * Looks up a rank by its server number, the same kind of id that the rank conditions refer to; an
 * unknown number gives an empty result.
 */
#pragma once

#include "db/master/MstAssaultRumbleAllianceRank.h"
#include "db/models/Rows.h"

// The ranks of alliances in their arena event.
class MstAssaultRumbleAllianceRankModel : public masterdb10::MstAssaultRumbleAllianceRank {
public:
    using MstAssaultRumbleAllianceRank::MstAssaultRumbleAllianceRank;

    static std::optional<MstAssaultRumbleAllianceRankModel> createAllianceRankModel(
        int64_t rankId) {
        return findRows<MstAssaultRumbleAllianceRankModel>(ServerId == rankId).first();
    }
};
