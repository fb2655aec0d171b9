#pragma once

#include <cstdint>

#include "db/models/StoredValue.h"

// What the player was told about the friend ranking.
class RankingDataModel {
public:
    // The notice is due again two hours after it was shown.
    static bool isRankingNoticeNeed(int64_t now);
    static void updateRankingNoticeTime(int64_t now);

    static constexpr StoredValue<bool> isHelpShowed{"ranking_notice_model_help_showed"};
    static constexpr StoredUpdate<bool> updateHelpShowed{isHelpShowed};
};
