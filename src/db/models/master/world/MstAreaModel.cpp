/*
 * Selects the areas that a world map shows, reads details from their JSON columns and adds up
 * voyage points. openAreas holds the common filter of map, enabled flag, area type and period, and
 * both getAreaModels and getAreaIds go through it. The voyage points join three sources: the
 * enabled quests of the areas, the player's quest rows and the mission levels of each quest.
 */
#include "db/models/master/world/MstAreaModel.h"

#include <map>

#include "db/master/MstQuest.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"
#include "db/models/master/world/MstMapTypeModel.h"
#include "db/user/UserQuest.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using korveldb::UserQuest;
using masterdb3::MstQuest;

static Rows<MstAreaModel> openAreas(const std::vector<int>& mapTypeIds, WorldMap::WorldMapMode mode,
                                    int64_t now) {
    using Area = MstAreaModel;
    return findRows<Area>(Area::MapTypeId.in(mapTypeIds) && Area::Enable == 1 &&
                          Area::AreaType == Area::getAreaTypeString(mode) && isOpen<Area>(now))
        .orderBy(Area::SortNo);
}

std::vector<MstAreaModel> MstAreaModel::getAllNormalArea() {
    // Neither the enabled flag nor the period is checked here, so closed areas are included.
    return findRows<MstAreaModel>(AreaId != SPECIAL_AREA_ID).all();
}

std::vector<MstAreaModel> MstAreaModel::getAreaModels(int mapTypeId, WorldMap::WorldMapMode mode,
                                                      int64_t now) {
    return openAreas({mapTypeId}, mode, now).all();
}

std::vector<int> MstAreaModel::getAreaIds(const std::vector<int>& mapTypeIds,
                                          WorldMap::WorldMapMode mode, int64_t now) {
    const std::vector<int64_t> ids = openAreas(mapTypeIds, mode, now).all(&MstArea::areaId);
    return {ids.begin(), ids.end()};
}

bool MstAreaModel::isEnableArea(int64_t areaId, int64_t now) {
    const auto area = findRows<MstAreaModel>(AreaId == areaId).first();
    // An unknown id counts as not enabled.
    return area && area->isEnableArea(now);
}

bool MstAreaModel::isEnableArea(int64_t now) const {
    return enable != 0 && isOpen(now, *this);
}

const char* MstAreaModel::getAreaTypeString(WorldMap::WorldMapMode mode) {
    switch (mode) {
    case WorldMap::TUTORIAL: return AREA_TYPE_TUTORIAL;
    case WorldMap::STORY: return AREA_TYPE_STORY;
    case WorldMap::VOYAGE: return AREA_TYPE_VOYAGE;
    }
    return "";
}

MstAreaModel::DifficultInfo MstAreaModel::getDifficultInfo() const {
    const JsonTree tree(difficultJson);
    const ServerObject json(tree);
    return {static_cast<int>(json.integer("difficult_min", -1)),
            static_cast<int>(json.integer("difficult_max", -1)),
            static_cast<int>(json.integer("challenge_difficult", -1))};
}

std::vector<int64_t> MstAreaModel::getRecommendCharacterIds() const {
    return rizud::alt_json::readIds(recommendCharacterIdsJson);
}

std::vector<int> MstAreaModel::getVoyageAreaIds() {
    // One reading of the clock serves both queries, so that map types and areas are judged at the
    // same second.
    const int64_t now = Clock::wallSeconds();
    return getAreaIds(MstMapTypeModel::getAllMapTypeIds(WorldMap::VOYAGE, now), WorldMap::VOYAGE,
                      now);
}

MstAreaModel::VoyagePoints MstAreaModel::calculateTotalVoyagePoint(
    const std::vector<int>& areaIds) {
    // Disabled quests add neither to the maximum nor to the current points.
    const std::vector<int> questIds =
        findRows<MstQuest>(MstQuest::AreaId.in(areaIds) && MstQuest::Enable == 1)
            .all(&MstQuest::questId);
    std::map<int, int> clearedLevels;
    for (const UserQuest& quest : findRows<UserQuest>(UserQuest::QuestId.in(questIds)).all()) {
        clearedLevels.emplace(quest.questId, quest.clearedVoyageQuestMissionLevel);
    }
    VoyagePoints points;
    // A quest with mission levels 1, 2 and 3 that the player has cleared up to 2 adds 3 to max and
    // 2 to current.
    for (const int id : questIds) {
        points.max += MstVoyageQuestMissionLevelModel::getMissionLevelCount(id);
        // A quest without a player row gets 0 from the map's operator[]; it still counts towards
        // max.
        const int cleared = clearedLevels[id];
        points.current +=
            cleared ? MstVoyageQuestMissionLevelModel::getClearedMissionLevelCount(id, cleared) : 0;
    }
    return points;
}

std::string MstAreaModel::getColosseumChipFileName(int64_t areaId) {
    // Any id other than the two named ones gets the third picture, not just that of the chaos
    // colosseum.
    return areaId == COLOSSEUM_EXHIBITION_ID    ? "areamap_info_box_901.png"
           : areaId == COLOSSEUM_UNDERGROUND_ID ? "areamap_info_box_902.png"
                                                : "areamap_info_box_903.png";
}
