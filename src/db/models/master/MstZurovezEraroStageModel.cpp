/*
 * Finds the running or next stage of a season by the wall clock and tells which part of its period
 * has come: first the one up to AggregationEndAt, then the one up to EndAt. The last two checks
 * add the number of the running stage, to tell a pause between stages from the one at the end of
 * the season.
 */
#include "db/models/master/MstZurovezEraroStageModel.h"

#include "db/models/master/Season.h"
#include "framework/core/Clock.h"

using Model = MstZurovezEraroStageModel;

// The last stages of a season; no further one follows them.
static constexpr int kFirstFinalStage = 4;
static constexpr int kLastStage = 5;

std::optional<Model> Model::findCurrentStage(int64_t seasonId) {
    return currentSeason<Model>(Clock::wallSeconds(), ZurovezEraroId == seasonId);
}

std::optional<Model> Model::findNextStage(int64_t seasonId) {
    return nextSeason<Model>(Clock::wallSeconds(), ZurovezEraroId == seasonId);
}

int64_t Model::findIdByStageNum(int64_t seasonId, int stageNum) {
    // Gives 0 also for a stage that exists but doesn't run now.
    return serverIdOf(currentSeason<Model>(Clock::wallSeconds(),
                                           ZurovezEraroId == seasonId && StageNum == stageNum));
}

bool Model::confirmDataCollectionPeriod(int64_t seasonId) {
    // The period from the end of the matches to the end of the aggregation, in any stage of the
    // season.
    return findRows<Model>(ZurovezEraroId == seasonId &&
                           isOpen(Clock::wallSeconds(), RivalMatchEndAt, AggregationEndAt))
        .isExist();
}

bool Model::confirmDataNonHoldingPeriod(int64_t seasonId) {
    return findRows<Model>(ZurovezEraroId == seasonId &&
                           isOpen(Clock::wallSeconds(), AggregationEndAt, EndAt))
        .isExist();
}

bool Model::confirmDataNonHoldingPeriodBetweenPhases(int64_t seasonId) {
    const auto stage = findCurrentStage(seasonId);
    // Stages 1 to 3 pass here. Stage 4 already belongs to the check between seasons, so the two
    // are never true for the same stage.
    return stage && stage->stageNum >= 1 && stage->stageNum < kFirstFinalStage &&
           confirmDataNonHoldingPeriod(seasonId);
}

bool Model::confirmDataNonHoldingPeriodBetweenSeasons(int64_t seasonId) {
    const auto stage = findCurrentStage(seasonId);
    // Only 4 and 5 pass; a stage numbered 0 or 6 would fit neither check.
    return stage && stage->stageNum >= kFirstFinalStage && stage->stageNum <= kLastStage &&
           confirmDataNonHoldingPeriod(seasonId);
}
