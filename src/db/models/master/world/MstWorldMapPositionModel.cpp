/*
 * Works out which objects stand on a world map for this player. Each position names an object and
 * two quests: the object gives the picture, and the player's cleared quests decide whether the
 * position shows. The rows needed are queried in bulk and held in maps and sets, and the final
 * loop joins them by id.
 */
#include "db/models/master/world/MstWorldMapPositionModel.h"

#include <map>
#include <set>

#include "db/master/MstWorldMapObject.h"
#include "db/models/Rows.h"
#include "db/models/master/world/MstMapTypeModel.h"
#include "db/user/UserQuest.h"

using korveldb::UserQuest;
using masterdb9::MstWorldMapObject;
using Model = MstWorldMapPositionModel;

std::string WorldMapObjectInfo::getFileExtension() const {
    // The last dot counts, so "a.b.png" gives ".png".
    const size_t dot = fileName.rfind('.');
    return dot == std::string::npos ? "" : fileName.substr(dot);
}

std::vector<WorldMapObjectInfo> Model::getWorldMapObjects(int mapTypeId) {
    // A voyage map has the objects of the story map that it lies over.
    const int placedOn = mapTypeId >= MstMapTypeModel::VOYAGE_MAP_TYPE_ID
                             ? mapTypeId - MstMapTypeModel::VOYAGE_MAP_TYPE_ID
                             : mapTypeId;
    // Map 501, for example, takes the positions of map 1.
    const std::vector<Model> positions =
        findRows<Model>(MapTypeId == placedOn).orderBy(UniqueId).all();

    std::set<int> objectIds;
    std::set<int> questIds;
    for (const Model& position : positions) {
        objectIds.insert(position.worldMapObjectId);
        questIds.insert({position.displayStartQuestId, position.displayFinishQuestId});
    }
    std::map<int, std::string> fileNames;
    for (const auto& object :
         findRows<MstWorldMapObject>(MstWorldMapObject::WorldMapObjectId.in(objectIds) &&
                                     MstWorldMapObject::Enable == true)
             .all()) {
        // Disabled objects do not get in here, so their positions drop out below.
        fileNames.emplace(object.worldMapObjectId, object.filename);
    }
    std::set<std::pair<int, int>> cleared;
    for (const UserQuest& quest :
         findRows<UserQuest>(UserQuest::QuestId.in(questIds) && UserQuest::ClearCount > 0).all()) {
        // Kept as pairs of area and quest, since a position must match on both.
        cleared.emplace(quest.areaId, quest.questId);
    }

    std::vector<WorldMapObjectInfo> objects;
    for (const Model& position : positions) {
        const auto fileName = fileNames.find(position.worldMapObjectId);
        // A negative number stands for no condition.
        const bool hasStarted =
            position.displayStartAreaId < 0 || position.displayStartQuestId < 0 ||
            cleared.contains({position.displayStartAreaId, position.displayStartQuestId});
        // Here a negative number gives false, so an object without a finish condition stays once
        // it has appeared.
        const bool hasFinished =
            position.displayFinishAreaId >= 0 && position.displayFinishQuestId >= 0 &&
            cleared.contains({position.displayFinishAreaId, position.displayFinishQuestId});
        // If both quests are cleared, the finish wins and the object is gone.
        if (fileName != fileNames.end() && hasStarted && !hasFinished) {
            objects.push_back({position.uniqueId, fileName->second, position.coordX,
                               position.coordY, position.allowTransparent});
        }
    }
    return objects;
}
