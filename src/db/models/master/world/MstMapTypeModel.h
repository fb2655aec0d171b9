#pragma once

#include <string>
#include <vector>

#include "db/master/MstMapType.h"
#include "db/models/master/world/WorldMapMode.h"

// The world maps.
class MstMapTypeModel : public masterdb9::MstMapType {
public:
    using MstMapType::MstMapType;

    static constexpr int TUTORIAL_MAP_TYPE_ID = 0;
    // The maps of the voyage stand above it, those of the story up to it.
    static constexpr int VOYAGE_MAP_TYPE_ID = 500;

    static std::string getMapTypeName(int mapTypeId);
    static std::vector<int> getAllMapTypeIds(WorldMap::WorldMapMode mode, int64_t now);
};
