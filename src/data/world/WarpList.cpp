/*
 * Builds the list of islands to warp to, grouped by title. Each warp row is matched with its area,
 * its title and the areas that its map has at the given time; a row that lacks one of them is left
 * out. A voyage's cells get their points at once, while a story's cells are filled afterwards by
 * countQuests, which reads the quests of all islands in one query.
 */
#include "data/world/WarpList.h"

#include <algorithm>
#include <map>

#include "data/quest/QuestDataManager.h"
#include "data/quest/QuestGates.h"
#include "data/world/AreaInfo.h"
#include "db/master/MstWarpMenu.h"
#include "db/master/MstWarpMenuTitle.h"
#include "db/models/Rows.h"
#include "db/models/master/quest/MstQuestModel.h"

using Title = masterdb9::MstWarpMenuTitle;
using WarpRow = masterdb9::MstWarpMenu;
using masterdb3::MstQuest;

namespace {

// What is told of a story's islands. One may stand under several titles.
void countQuests(std::vector<WarpTitle>& titles) {
    // One entry for each area, so the quests of an island under two titles are counted once and
    // the result is copied to both.
    std::map<int, WarpCell> cells;
    std::vector<int> ids;
    for (const WarpTitle& title : titles) {
        for (const WarpCell& cell : title.cells) {
            if (cells.try_emplace(cell.areaId).second) {
                ids.push_back(cell.areaId);
            }
        }
    }
    const auto quests = findRows<MstQuest>(MstQuest::AreaId.in(ids) && MstQuest::Enable > 0).all();
    const QuestGates gates(quests);
    std::map<int, bool> openChallenges;
    for (const MstQuest& quest : quests) {
        const int areaId = static_cast<int>(quest.areaId);
        // The query asks only for areas that have an entry, so at() finds one for each quest.
        WarpCell& cell = cells.at(areaId);
        const UserQuestModel* const record =
            gates.recordOf({areaId, static_cast<int>(quest.questId)});
        const bool isClear = record && record->clearCount > 0;
        cell.isOpen = cell.isOpen || gates.stateOf(quest) == CHALLENGE_STATE_OPEN;
        // Challenge quests stay out of the total; they only decide between the last two marks.
        if (quest.episodeType == MstQuestModel::CHALLENGE_EPISODE) {
            openChallenges[areaId] = !isClear;
        } else {
            ++cell.total;
            cell.cleared += isClear ? 1 : 0;
        }
    }
    for (WarpTitle& title : titles) {
        for (WarpCell& cell : title.cells) {
            const WarpCell& counted = cells.at(cell.areaId);
            cell.isOpen = counted.isOpen;
            cell.cleared = counted.cleared;
            cell.total = counted.total;
            // With 3 of 5 cleared the mark is Count. With 5 of 5 it is Challenge while a challenge
            // is open, else Complete; an area without a challenge reads as false here.
            cell.mark = cell.total == 0               ? WarpMark::None
                        : cell.cleared < cell.total   ? WarpMark::Count
                        : openChallenges[cell.areaId] ? WarpMark::Challenge
                                                      : WarpMark::Complete;
        }
    }
}

}  // namespace

std::vector<WarpTitle> loadWarpList(WorldMap::WorldMapMode mode, int64_t now) {
    const bool isVoyage = mode == WorldMap::VOYAGE;
    std::map<int, std::vector<AreaInfo>> maps;
    std::map<int, WarpTitle> titles;
    for (const Title& title : findRows<Title>().orderBy(Title::SeqNo).all()) {
        titles.try_emplace(title.categoryId, WarpTitle{title.fileName, {}});
    }
    for (const WarpRow& row : findRows<WarpRow>().all()) {
        // The rows hold the numbers of the story's areas; those of the voyage lie VOYAGE_AREA_ID
        // higher.
        const int areaId = row.areaId + (isVoyage ? MstAreaModel::VOYAGE_AREA_ID : 0);
        const auto area = findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).first();
        const auto title = titles.find(row.categoryId);
        if (!area || title == titles.end()) {
            continue;
        }
        // The areas of a map are fetched once, however many rows lead there.
        const auto [map, isNew] = maps.try_emplace(area->mapTypeId);
        if (isNew) {
            map->second = AreaInfo::getAreaList(area->mapTypeId, mode, now);
        }
        const auto island = std::ranges::find(map->second, areaId, &AreaInfo::areaId);
        if (island == map->second.end()) {
            continue;
        }
        WarpCell cell{.areaId = areaId,
                      .mapTypeId = area->mapTypeId,
                      .island = static_cast<int>(island - map->second.begin()),
                      .picture = island->getWarpMenuIconFileName(),
                      .isOpen = isVoyage};
        if (island->hasBonus()) {
            cell.bonusSign = island->bonusIconFileName;
            cell.bonusEnd = island->bonusFinishTime;
        }
        if (isVoyage) {
            const auto points = MstAreaModel::calculateTotalVoyagePoint({areaId});
            cell.cleared = points.current;
            cell.total = points.max;
            cell.mark = WarpMark::Points;
        }
        title->second.cells.push_back(std::move(cell));
    }
    std::vector<WarpTitle> list;
    for (auto& [category, title] : titles) {
        // WarpTitle::isOpen reads the first cell, so a title without cells must not get into the
        // list.
        if (!title.cells.empty()) {
            list.push_back(std::move(title));
        }
    }
    // For a voyage this would overwrite the points and the mark set above.
    if (!isVoyage) {
        countQuests(list);
    }
    return list;
}
