#pragma once

#include "db/master/MstVinclaRank.h"
#include "db/models/Rows.h"

// The player's own ranks in raids, which make its characters stronger.
class MstVinclaRankModel : public masterdb9::MstVinclaRank {
public:
    using MstVinclaRank::MstVinclaRank;

    // Empty, or 0, for an unknown rank.
    static std::string getVinclaRankBuffEffectsJson(int rank) {
        return findRows<MstVinclaRank>(Rank == rank).first(&MstVinclaRank::buffEffectsJson, "");
    }
    static std::string getVinclaRankBuffDescription(int rank) {
        return findRows<MstVinclaRank>(Rank == rank)
            .first(&MstVinclaRank::buffDescriptionForList, "");
    }
    static int getVinclaRankMinPoint(int rank) {
        return findRows<MstVinclaRank>(Rank == rank).first(&MstVinclaRank::minVinclaPoint, 0);
    }
};
