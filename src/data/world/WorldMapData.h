/*
 * Gathers what one world map needs in a single value. Mode and time affect only the areas; paths
 * and objects depend on the map number alone, and the event signs on none of the three.
 */
#pragma once

#include "data/world/AreaInfo.h"
#include "data/world/EventSign.h"
#include "data/world/WorldMapPaths.h"
#include "db/models/master/world/MstWorldMapPositionModel.h"

// All that a world map shows.
struct WorldMapData {
    std::vector<AreaInfo> areas;
    WorldMapPaths paths;
    std::vector<WorldMapObjectInfo> objects;
    std::vector<EventSign> eventSigns;

    static WorldMapData load(int mapTypeId, WorldMap::WorldMapMode mode, int64_t now) {
        return {AreaInfo::getAreaList(mapTypeId, mode, now), WorldMapPaths::load(mapTypeId),
                MstWorldMapPositionModel::getWorldMapObjects(mapTypeId),
                EventSign::getEventSignList()};
    }
};
