#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/models/master/world/MstAreaModel.h"

// An island of a world map with the bonus that runs there.
struct AreaInfo {
    int mapTypeId = -1;
    int areaId = -1;
    std::string mapTypeName;
    std::string name;
    std::string displayName;  // with the number of its episodes
    int x = 0;
    int y = 0;
    std::string bgmFileName;
    std::string description;
    int difficultMin = -1;
    int difficultMax = -1;
    int challengeDifficult = -1;
    std::vector<int64_t> recommendCharacterIds;
    std::string areaType;

    int bonusId = -1;
    double bonusRate = 1;
    std::string bonusIconFileName;
    int64_t bonusFinishTime = 0;  // below 1 for no end

    // What a world map shows at a moment, in its order.
    static std::vector<AreaInfo> getAreaList(int mapTypeId, WorldMap::WorldMapMode mode,
                                             int64_t now);
    // Whether it is open or not; nothing for an unknown one.
    static std::optional<AreaInfo> createAreaInfo(int areaId);

    bool hasBonus() const;
    bool isTypeStory() const { return areaType == MstAreaModel::AREA_TYPE_STORY; }
    bool isTypeVoyage() const { return areaType == MstAreaModel::AREA_TYPE_VOYAGE; }

    // Each island of the story is there once more for the voyage.
    int getStoryAreaId() const { return getStoryAreaId(areaId, areaType); }
    static int getStoryAreaId(int areaId, const std::string& areaType);
    static int getVoyageAreaId(int areaId, const std::string& areaType);

    std::string getIslandIconFileName() const;
    std::string getWarpMenuIconFileName() const;
    std::string getWorldMapIslandFileName() const;
};
