/*
 * Builds the description of an island from its master data row, its map type and a bonus that runs
 * there. getAreaList() and createAreaInfo() both go through infoOf(), but only the latter fills
 * displayName. The rest converts between the ids of a story island and its voyage twin, which lie
 * a fixed offset apart, and derives the names of picture files that both twins share.
 */
#include "data/world/AreaInfo.h"

#include "data/quest/QuestBonuses.h"
#include "db/master/MstQuest.h"
#include "db/models/Rows.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstMapTypeModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/common.h"

using masterdb3::MstQuest;

namespace {

AreaInfo infoOf(const MstAreaModel& area) {
    AreaInfo info;
    info.mapTypeId = area.mapTypeId;
    info.areaId = static_cast<int>(area.areaId);
    info.mapTypeName = MstMapTypeModel::getMapTypeName(area.mapTypeId);
    info.name = area.name;
    info.x = area.x;
    info.y = area.y;
    info.bgmFileName = area.bgmFileName;
    info.description = area.description;
    const auto difficulty = area.getDifficultInfo();
    info.difficultMin = difficulty.difficultMin;
    info.difficultMax = difficulty.difficultMax;
    info.challengeDifficult = difficulty.challengeDifficult;
    info.recommendCharacterIds = area.getRecommendCharacterIds();
    info.areaType = area.areaType;
    // Without a bonus the defaults stay, and the bonusId of -1 is what hasBonus() tells it by.
    if (const auto bonus = QuestBonuses(info.areaId).findAny()) {
        info.bonusId = bonus->bonusId;
        info.bonusRate = bonus->heightRate;
        info.bonusIconFileName = bonus->iconFileName;
        info.bonusFinishTime = bonus->finishTime;
    }
    return info;
}

// Challenge episodes and quests that aren't enabled are left out of the number the player reads.
int getEpisodeCount(int areaId) {
    return findRows<MstQuest>(MstQuest::AreaId == areaId && MstQuest::Enable == 1 &&
                              MstQuest::EpisodeType != MstQuestModel::CHALLENGE_EPISODE)
        .count();
}

}  // namespace

std::vector<AreaInfo> AreaInfo::getAreaList(int mapTypeId, WorldMap::WorldMapMode mode,
                                            int64_t now) {
    std::vector<AreaInfo> infos;
    for (const MstAreaModel& area : MstAreaModel::getAreaModels(mapTypeId, mode, now)) {
        infos.push_back(infoOf(area));
    }
    return infos;
}

std::optional<AreaInfo> AreaInfo::createAreaInfo(int areaId) {
    const auto area = findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).first();
    if (!area) {
        return std::nullopt;
    }
    AreaInfo info = infoOf(*area);
    info.displayName = info.name;
    // The tutorial's map shows the bare name, without a number of episodes.
    if (info.mapTypeId != MstMapTypeModel::TUTORIAL_MAP_TYPE_ID) {
        info.displayName +=
            formatText(rzresource::common::ALL_EPISODES.get(), getEpisodeCount(areaId));
    }
    return info;
}

bool AreaInfo::hasBonus() const {
    // Compares with the clock at each call, so an AreaInfo that is kept for long loses its bonus
    // when the time has come. A finish time of 0 or less never ends.
    return bonusId >= 0 &&
           (bonusFinishTime <= 0 || UtilityForDateTime::getCurrentSecond() < bonusFinishTime);
}

// Both the id's range and the type must say voyage, or the id comes back unchanged. VOYAGE_AREA_ID
// + 3 with the voyage type gives 3; a story id stays as it is, so calling this twice does no harm.
int AreaInfo::getStoryAreaId(int areaId, const std::string& areaType) {
    const bool isVoyage =
        MstAreaModel::isVoyageArea(areaId) && areaType == MstAreaModel::AREA_TYPE_VOYAGE;
    return isVoyage ? areaId - MstAreaModel::VOYAGE_AREA_ID : areaId;
}

int AreaInfo::getVoyageAreaId(int areaId, const std::string& areaType) {
    const bool isStory =
        MstAreaModel::isStoryArea(areaId) && areaType == MstAreaModel::AREA_TYPE_STORY;
    return isStory ? areaId + MstAreaModel::VOYAGE_AREA_ID : areaId;
}

std::string AreaInfo::getIslandIconFileName() const {
    // The id is filled up to four digits: story area 7 and its voyage twin both give
    // "island_map_0007_l.png".
    return formatText("island_map_%04d_l.png", getStoryAreaId());
}

std::string AreaInfo::getWarpMenuIconFileName() const {
    return formatText("island_map_%04d_t.png", getStoryAreaId());
}

std::string AreaInfo::getWorldMapIslandFileName() const {
    return formatText("island_map_%04d_anim.ssd", getStoryAreaId());
}
