#pragma once

#include <cstdint>
#include <optional>

#include "db/master/MstZurovezEraroStage.h"

// The stages of an arena season. After a stage's matches its results are collected, and then there
// are none until it ends.
class MstZurovezEraroStageModel : public masterdb10::MstZurovezEraroStage {
public:
    using MstZurovezEraroStage::MstZurovezEraroStage;

    static std::optional<MstZurovezEraroStageModel> findCurrentStage(int64_t seasonId, int64_t now);
    static std::optional<MstZurovezEraroStageModel> findNextStage(int64_t seasonId, int64_t now);
    // The running stage with a number; 0 for none.
    static int64_t findIdByStageNum(int64_t seasonId, int stageNum, int64_t now);

    // Whether one of the season's stages is in that period now.
    static bool confirmDataCollectionPeriod(int64_t seasonId, int64_t now);
    static bool confirmDataNonHoldingPeriod(int64_t seasonId, int64_t now);
    static bool confirmDataNonHoldingPeriodBetweenPhases(int64_t seasonId, int64_t now);
    static bool confirmDataNonHoldingPeriodBetweenSeasons(int64_t seasonId, int64_t now);
};
