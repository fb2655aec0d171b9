/*
 * Keeps in the main store which mode the world map opens in and, for each mode, a map number and
 * an island's index. The two modes have separate keys, so moving about in one leaves the place in
 * the other alone. A mode that is neither has no keys: setCondition then writes nothing, and the
 * getters give their defaults.
 */
#pragma once

#include "db/models/StoredValue.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/master/world/MstMapTypeModel.h"

// The map and the island that the player looked at last, for the story's maps and for the voyage's.
class WorldMapCondition {
public:
    static constexpr int DEFAULT_MAP_TYPE_ID = 1;
    // The voyage's maps are numbered from above VOYAGE_MAP_TYPE_ID, so its first is that constant
    // plus 1.
    static constexpr int DEFAULT_VOYAGE_MAP_TYPE_ID = MstMapTypeModel::VOYAGE_MAP_TYPE_ID + 1;

    // Which of the two opens.
    static WorldMap::WorldMapMode getMode() {
        // Any stored number but the voyage's counts as the story.
        return kMode() == WorldMap::VOYAGE ? WorldMap::VOYAGE : WorldMap::STORY;
    }
    static void setMode(WorldMap::WorldMapMode mode) {
        writeStore(Store::Main, {{kModeKey, toStored(static_cast<int>(mode))}}, Write::Later);
    }
    // Who leaves a story's area comes to the story's sea, also if he has seen the voyage's last.
    static void leaveArea(int64_t areaId) {
        if (MstAreaModel::isStoryArea(areaId)) {
            setMode(WorldMap::STORY);
        }
    }

    static void setCondition(WorldMap::WorldMapMode mode, int mapTypeId, int areaIndex) {
        if (const Keys* const keys = find(mode)) {
            // Both go in one write, since the index has a meaning only on its map.
            writeStore(Store::Main,
                       {{keys->mapId, toStored(mapTypeId)}, {keys->areaIndex, toStored(areaIndex)}},
                       Write::Later);
        }
    }
    static int getMapId(WorldMap::WorldMapMode mode) {
        const Keys* const keys = find(mode);
        const int stored = keys ? StoredValue<int>(keys->mapId, 0, Store::Main)() : 0;
        // 0 stands for nothing stored, so a real map number must be above 0.
        return stored > 0                 ? stored
               : mode == WorldMap::VOYAGE ? DEFAULT_VOYAGE_MAP_TYPE_ID
                                          : DEFAULT_MAP_TYPE_ID;
    }
    static int getAreaIndex(WorldMap::WorldMapMode mode) {
        const Keys* const keys = find(mode);
        return keys ? StoredValue<int>(keys->areaIndex, 0, Store::Main)() : 0;
    }

private:
    static constexpr const char* kModeKey = "world_map_mode";
    static constexpr StoredValue<int> kMode{kModeKey, WorldMap::STORY, Store::Main};

    struct Keys {
        const char* mapId;
        const char* areaIndex;
    };
    static const Keys* find(WorldMap::WorldMapMode mode) {
        // Static, so the returned pointer stays valid after the call. Saved places hang on these
        // strings: under a changed key the default is read.
        static constexpr Keys kStory{"world_map_condition_map_id", "world_map_condition_area_idx"};
        static constexpr Keys kVoyage{"world_map_condition_voyage_map_id",
                                      "world_map_condition_voyage_area_idx"};
        return mode == WorldMap::STORY ? &kStory : mode == WorldMap::VOYAGE ? &kVoyage : nullptr;
    }
};
