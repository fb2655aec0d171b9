/*
 * Tells where an arena season stands: which stage is running or next, and which part of a stage
 * now falls in. A stage collects its results from rivalMatchEndAt to aggregationEndAt and then
 * pauses from aggregationEndAt to endAt. The pause is split further by the number of the running
 * stage, into one between phases and one between seasons.
 */
#include "db/models/master/arena/MstZurovezEraroStageModel.h"

#include <algorithm>

#include "db/models/master/event/Season.h"

using Model = MstZurovezEraroStageModel;

// The last stages of a season; no further one follows them.
static constexpr int kFirstFinalStage = 4;
static constexpr int kLastStage = 5;

// Makes the filter that keeps a search to one season's stages. The id is captured by value, so the
// filter may outlive this call.
static auto isOf(int64_t seasonId) {
    return [seasonId](const Model& stage) { return stage.zurovezEraroId == seasonId; };
}

// Whether now lies between these two moments of one of the season's stages.
static bool isWithin(int64_t now, int64_t seasonId, auto start, auto end) {
    return std::ranges::any_of(masterTable<Model>().all(), [&](const Model& stage) {
        return stage.zurovezEraroId == seasonId && isOpen(now, stage.*start, stage.*end);
    });
}

std::optional<Model> Model::findCurrentStage(int64_t seasonId, int64_t now) {
    return currentSeason<Model>(now, isOf(seasonId));
}

std::optional<Model> Model::findNextStage(int64_t seasonId, int64_t now) {
    return nextSeason<Model>(now, isOf(seasonId));
}

int64_t Model::findIdByStageNum(int64_t seasonId, int stageNum, int64_t now) {
    return serverIdOf(currentSeason<Model>(now, [=](const Model& stage) {
        return stage.zurovezEraroId == seasonId && stage.stageNum == stageNum;
    }));
}

bool Model::confirmDataCollectionPeriod(int64_t seasonId, int64_t now) {
    return isWithin(now, seasonId, &Model::rivalMatchEndAt, &Model::aggregationEndAt);
}

bool Model::confirmDataNonHoldingPeriod(int64_t seasonId, int64_t now) {
    return isWithin(now, seasonId, &Model::aggregationEndAt, &Model::endAt);
}

bool Model::confirmDataNonHoldingPeriodBetweenPhases(int64_t seasonId, int64_t now) {
    const auto stage = findCurrentStage(seasonId, now);
    // Stages 1 to 3 count here. In stage 3, after aggregationEndAt and before endAt, this gives
    // true and the check between seasons gives false; in stage 4 it is the other way round.
    return stage && stage->stageNum >= 1 && stage->stageNum < kFirstFinalStage &&
           confirmDataNonHoldingPeriod(seasonId, now);
}

bool Model::confirmDataNonHoldingPeriodBetweenSeasons(int64_t seasonId, int64_t now) {
    const auto stage = findCurrentStage(seasonId, now);
    return stage && stage->stageNum >= kFirstFinalStage && stage->stageNum <= kLastStage &&
           confirmDataNonHoldingPeriod(seasonId, now);
}
