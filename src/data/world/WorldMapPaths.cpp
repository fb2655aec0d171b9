/*
 * Gathers the rows of the sea ways into one path for each pair of islands and answers questions
 * about them from memory. load() reads and groups the rows; find() looks a path up by both ends,
 * findEnd() by one end and a direction, and the public questions build on these two. Steps are
 * kept in the direction of their rows, so a question from the other end gets a reversed copy and
 * m_paths stays as it was loaded.
 */
#include "data/world/WorldMapPaths.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "data/quest/QuestDataManager.h"
#include "data/world/AreaInfo.h"
#include "db/master/MstWorldMapPath.h"
#include "db/models/Rows.h"
#include "db/models/master/world/MstMapTypeModel.h"

using PathRow = masterdb9::MstWorldMapPath;

WorldMapPaths WorldMapPaths::load(int mapTypeId) {
    std::vector<int> islands;
    for (const MstAreaModel& area :
         findRows<MstAreaModel>(MstAreaModel::MapTypeId == mapTypeId && MstAreaModel::Enable > 0)
             .all()) {
        islands.push_back(AreaInfo::getStoryAreaId(area.areaId, area.areaType));
    }
    std::map<int, bool> known;
    const bool isVoyage = mapTypeId >= MstMapTypeModel::VOYAGE_MAP_TYPE_ID;
    // An island can be the end of several ways, so its answer is kept in known and asked for once
    // per load. On voyage maps VOYAGE_AREA_ID is added to the story number before the question.
    const auto isOpen = [&known, isVoyage](int areaId) {
        const auto [area, isNew] = known.try_emplace(areaId);
        if (isNew) {
            area->second = QuestDataManager::isOpenArea(
                isVoyage ? MstAreaModel::VOYAGE_AREA_ID + areaId : areaId);
        }
        return area->second;
    };
    std::vector<WorldMapPath> paths;
    // One end on this map is enough, so ways to another map come too. The sort puts the rows of a
    // pair side by side, which the grouping below relies on.
    for (const PathRow& row :
         findRows<PathRow>(PathRow::PrevAreaId.in(islands) || PathRow::NextAreaId.in(islands))
             .orderBy(PathRow::PrevAreaId)
             .orderBy(PathRow::NextAreaId)
             .orderBy(PathRow::SeqNo)
             .all()) {
        // Only the last path is compared: rows 1-2, 1-2, 2-3 give two paths, with two steps and
        // one.
        if (paths.empty() || paths.back().fromAreaId != row.prevAreaId ||
            paths.back().toAreaId != row.nextAreaId) {
            paths.push_back({row.prevAreaId,
                             row.nextAreaId,
                             {},
                             isOpen(row.prevAreaId) && isOpen(row.nextAreaId)});
        }
        paths.back().steps.push_back(
            {row.mapTypeId, {static_cast<float>(row.x), static_cast<float>(row.y)}});
    }
    return WorldMapPaths(std::move(paths));
}

const WorldMapPath* WorldMapPaths::find(int areaId, int otherId) const {
    const auto path = std::ranges::find_if(m_paths, [=](const WorldMapPath& path) {
        return (path.fromAreaId == areaId && path.toAreaId == otherId) ||
               (path.fromAreaId == otherId && path.toAreaId == areaId);
    });
    return path == m_paths.end() ? nullptr : &*path;
}

const WorldMapPath* WorldMapPaths::findEnd(int areaId, bool isForward) const {
    // If several ways fit, the first wins; after load() that is the one with the lowest number at
    // its other end.
    const auto path = std::ranges::find(
        m_paths, areaId, isForward ? &WorldMapPath::fromAreaId : &WorldMapPath::toAreaId);
    return path == m_paths.end() ? nullptr : &*path;
}

WorldMapPaths::Steps WorldMapPaths::getPositionListFrom2Area(int areaId, int otherId) const {
    const WorldMapPath* const path = find(areaId, otherId);
    Steps steps = path ? path->steps : Steps();
    if (path && path->fromAreaId != areaId) {
        std::ranges::reverse(steps);
    }
    return steps;
}

bool WorldMapPaths::isEnablePathBy2Area(int areaId, int otherId) const {
    const WorldMapPath* const path = find(areaId, otherId);
    return path && path->isEnabled;
}

WorldMapPaths::Steps WorldMapPaths::getPositionListFromAreaAndDirection(int areaId,
                                                                        bool isForward) const {
    const WorldMapPath* const path = findEnd(areaId, isForward);
    Steps steps = path ? path->steps : Steps();
    if (!isForward) {
        std::ranges::reverse(steps);
    }
    return steps;
}

bool WorldMapPaths::isEnablePathByAreaAndDirection(int areaId, bool isForward) const {
    const WorldMapPath* const path = findEnd(areaId, isForward);
    return path && path->isEnabled;
}

float WorldMapPaths::getDistance(int areaId, int otherId) const {
    const Steps steps = getPositionListFrom2Area(areaId, otherId);
    // Without steps the loop doesn't run and -1 stays. Points (0,0), (3,4), (3,10) give 5 + 6 =
    // 11, a single step 0.
    float length = steps.empty() ? -1 : 0;
    for (size_t i = 1; i < steps.size(); ++i) {
        const engine::Point way = steps[i].point - steps[i - 1].point;
        length += std::hypot(way.x, way.y);
    }
    return length;
}
