#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "db/master/MstSnsCampaignPostPosition.h"
#include "db/models/master/home/MstSnsCampaignPostModel.h"
#include "db/models/master/world/MstAreaModel.h"

// Where the notice of a campaign post stands on a map. Only some players see each: a draw from the
// area's name and their experience decides, so that it always comes out the same.
class MstSnsCampaignPostPositionModel : public masterdb9::MstSnsCampaignPostPosition {
public:
    using MstSnsCampaignPostPosition::MstSnsCampaignPostPosition;

    enum TARGET_CATEGORY {
        TARGET_CATEGORY_WORLD_MAP = 0,
        TARGET_CATEGORY_AREA_MAP = 1,
    };

    // Rarest first.
    static std::vector<MstSnsCampaignPostPositionModel> getPositionsAtWorldMap(int worldMapTypeId);
    static std::vector<MstSnsCampaignPostPositionModel> getPositionsAtAreaMap(int areaId);

    // What is added to the rates for players who are still in the first areas.
    static float getBonusSampleRate(const std::vector<int64_t>& finishedPositionIds);

    bool isActive(int64_t experience, const std::vector<int64_t>& finishedPositionIds, float bonus,
                  int64_t now) const;
    bool isSampled(int64_t experience, float bonus) const;
    bool isFinished(const std::vector<int64_t>& finishedPositionIds) const;
    std::optional<MstSnsCampaignPostModel> createSnsCampaignPost() const;
    std::optional<MstAreaModel> createArea() const;
};
