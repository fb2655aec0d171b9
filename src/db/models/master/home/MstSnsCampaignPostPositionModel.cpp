/*
 * Decides which notices of campaign posts a player sees on a map. Positions are fetched for one
 * map, and the result of getBonusSampleRate is meant to be handed to isActive for each of them.
 * isActive then checks whether the position is finished, whether its post is running and whether
 * the draw favours the player.
 */
#include "db/models/master/home/MstSnsCampaignPostPositionModel.h"

#include <algorithm>
#include <string>

#include "db/models/Rows.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/archive/Checksums.h"

using Model = MstSnsCampaignPostPositionModel;

static constexpr int kLastBonusArea = 7;

static std::vector<Model> positionsAt(Model::TARGET_CATEGORY category, const litesql::Expr& place) {
    return findRows<Model>(Model::TargetCategory == int(category) && place)
        .orderBy(Model::SampleRate)
        .all();
}

std::vector<Model> Model::getPositionsAtWorldMap(int worldMapTypeId) {
    return positionsAt(TARGET_CATEGORY_WORLD_MAP, WorldMapTypeId == worldMapTypeId);
}

std::vector<Model> Model::getPositionsAtAreaMap(int areaId) {
    return positionsAt(TARGET_CATEGORY_AREA_MAP, AreaId == areaId);
}

float Model::getBonusSampleRate(const std::vector<int64_t>& finishedPositionIds) {
    const auto quest = UserQuestModel::createAdvanceClearedUserQuest(kLastBonusArea + 1);
    if (!quest || quest->areaId > kLastBonusArea) {
        return 0;
    }
    const int finished = static_cast<int>(finishedPositionIds.size());
    // Each area further on and each finished position takes 10 off, but at least 10 remain: area 3
    // with two finished gives (8 - 3 - 2) * 10 = 30, area 7 with four gives 10.
    return std::max(kLastBonusArea + 1 - quest->areaId - finished, 1) * 10.0f;
}

bool Model::isActive(int64_t experience, const std::vector<int64_t>& finishedPositionIds,
                     float bonus, int64_t now) const {
    // While there is a bonus, finished positions may show up again.
    if (bonus <= 0 && isFinished(finishedPositionIds)) {
        return false;
    }
    const auto post = createSnsCampaignPost();
    return post && post->inCurrent(now) && isSampled(experience, bonus);
}

bool Model::isSampled(int64_t experience, float bonus) const {
    // A rate of 0 switches the position off, whatever the bonus. World map positions need an area
    // too, since its name goes into the draw.
    const auto area = sampleRate > 0 ? createArea() : std::nullopt;
    if (!area) {
        return false;
    }
    const std::string text = area->name.value() + std::to_string(experience);
    // The draw runs from 0 to 99, and a tie counts: a rate of 5 with a bonus of 30 lets draws up
    // to 35 through. It changes when the player gains experience.
    const uint32_t draw = LT_crc16(0, text.data(), text.size()) % 100;
    return static_cast<float>(sampleRate) + bonus >= static_cast<float>(draw);
}

bool Model::isFinished(const std::vector<int64_t>& finishedPositionIds) const {
    return std::ranges::find(finishedPositionIds, uniqueId.value()) != finishedPositionIds.end();
}

std::optional<MstSnsCampaignPostModel> Model::createSnsCampaignPost() const {
    return findRows<MstSnsCampaignPostModel>(MstSnsCampaignPostModel::UniqueId == snsCampaignPostId)
        .first();
}

std::optional<MstAreaModel> Model::createArea() const {
    return findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).first();
}
