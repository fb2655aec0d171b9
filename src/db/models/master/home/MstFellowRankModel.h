#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstFellowRank.h"

// Timed score rankings among friends. They stay on display for a while after their end. Those
// without a score category are counted, but never shown.
class MstFellowRankModel : public masterdb9::MstFellowRank {
public:
    using MstFellowRank::MstFellowRank;

    static std::vector<MstFellowRankModel> getCurrentRankings(int64_t now);
    // Also those that aren't shown.
    static std::vector<MstFellowRankModel> getCountedRankings(int questId, int64_t now);
    // The running ones by their approaching end, then the others.
    static std::vector<MstFellowRankModel> getCurrentVisibleRankings(int64_t now);
    // The running ones that the player has no score in yet.
    static std::vector<MstFellowRankModel> getNewRankings(int64_t now);
    static std::vector<MstFellowRankModel> queryById(int64_t fellowRankId,
                                                     bool isDroppingHidden = true);
    static bool isRankingOpenQuest(int questId, int64_t now);
};
