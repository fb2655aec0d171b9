/*
 * Finds the scenes left to read at points along sea routes. A point is the triple of previous
 * area, next area and path sequence number. For a map or a single route, buoysOf drops the read
 * scenes and groups the rest by point; getBuoyScenarioTo and getBuoyScenarioAt take one flat list
 * from Scenes::unread instead.
 */
#include "db/models/master/world/MstWorldMapPathScenarioModel.h"

#include <set>
#include <tuple>

#include "db/master/MstWorldMapPath.h"
#include "db/models/Rows.h"
#include "db/models/master/world/Scenes.h"

using masterdb9::MstWorldMapPath;
using masterdb9::MstWorldMapPathScenario;

namespace {

using Model = MstWorldMapPathScenarioModel;
using Point = std::tuple<int, int, int>;

// Sorts by point number but not by area, so rows of different routes can mix. A result meant for
// buoysOf needs a condition that fixes both areas.
Rows<Model> scenesAlong(litesql::Expr condition) {
    return findRows<Model>(std::move(condition))
        .orderBy(Model::PathSeqNo)
        .orderBy(Model::ScenarioSeqNo);
}

Point pointOf(const Model& row) {
    return {row.prevAreaId, row.nextAreaId, row.pathSeqNo};
}

std::vector<int> scenarioIdsOf(const std::vector<Model>& rows) {
    std::vector<int> ids;
    for (const Model& row : rows) {
        ids.push_back(row.scenarioId);
    }
    return ids;
}

// Rows of one point come one after the other.
std::vector<BuoyScenario> buoysOf(const std::vector<Model>& rows) {
    const Scenes scenes(scenarioIdsOf(rows));
    std::vector<BuoyScenario> buoys;
    Point last;
    for (const Model& row : rows) {
        const MstScenarioModel* const scene = scenes.findUnread(row.scenarioId);
        if (!scene) {
            continue;
        }
        // A point is opened only by an unread scene, so points that are fully read leave no empty
        // element. The test for an empty list covers a first point of (0, 0, 0), which would equal
        // the untouched last.
        if (buoys.empty() || last != pointOf(row)) {
            buoys.push_back({row.prevAreaId, row.nextAreaId, row.pathSeqNo, {}});
            last = pointOf(row);
        }
        buoys.back().scenarios.push_back(*scene);
    }
    return buoys;
}

}  // namespace

std::vector<BuoyScenario> Model::getBuoyScenario(int mapTypeId) {
    std::set<Point> points;
    std::set<int> starts;
    for (const auto& path :
         findRows<MstWorldMapPath>(MstWorldMapPath::MapTypeId == mapTypeId).all()) {
        points.emplace(path.prevAreaId, path.nextAreaId, path.seqNo);
        starts.insert(path.prevAreaId);
    }
    // Sorting by both areas first keeps the rows of a point together, as the grouping in buoysOf
    // needs.
    std::vector<Model> rows = findRows<Model>(PrevAreaId.in(starts))
                                  .orderBy(PrevAreaId)
                                  .orderBy(NextAreaId)
                                  .orderBy(PathSeqNo)
                                  .orderBy(ScenarioSeqNo)
                                  .all();
    // The query matched only the starting area, so rows for routes or points outside this map are
    // still there and go now.
    std::erase_if(rows, [&](const Model& row) { return !points.contains(pointOf(row)); });
    return buoysOf(rows);
}

std::vector<BuoyScenario> Model::getBuoyScenarioBetween(int prevAreaId, int nextAreaId) {
    return buoysOf(scenesAlong(PrevAreaId == prevAreaId && NextAreaId == nextAreaId).all());
}

std::vector<BuoyScenario> Model::getBuoyScenarioTo(int nextAreaId) {
    const std::vector<Model> rows = scenesAlong(NextAreaId == nextAreaId).all();
    std::vector<MstScenarioModel> unread = Scenes::unread(scenarioIdsOf(rows));
    if (unread.empty()) {
        return {};
    }
    // There is a row here, since the unread scenes come from the ids of rows. The first one gives
    // the position even if its own scene has been read.
    const Model& first = rows.front();
    return {{first.prevAreaId, first.nextAreaId, first.pathSeqNo, std::move(unread)}};
}

std::vector<MstScenarioModel> Model::getBuoyScenarioAt(int prevAreaId, int nextAreaId,
                                                       int pathSeqNo) {
    return Scenes::unread(scenarioIdsOf(
        scenesAlong(PrevAreaId == prevAreaId && NextAreaId == nextAreaId && PathSeqNo == pathSeqNo)
            .all()));
}
