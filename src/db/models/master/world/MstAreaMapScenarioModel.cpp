/*
 * Picks the scenes to play at a moment in an area. scenariosOf finds the rows in sequence order,
 * and Scenes supplies the scene records and what the player has read. The two are joined by
 * scenario id, and a row whose scene is not found drops out.
 */
#include "db/models/master/world/MstAreaMapScenarioModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/world/Scenes.h"

using Model = MstAreaMapScenarioModel;

static Rows<Model> scenariosOf(int areaId, SCENARIO_TIMING timing, const litesql::Expr& more = {}) {
    return findRows<Model>(Model::AreaId == areaId && Model::Timing == int(timing) && more)
        .orderBy(Model::SeqNo);
}

std::vector<AreaMapScenarioData> Model::searchAreaMapScenario(SCENARIO_TIMING timing, int areaId,
                                                              int questId, bool isInTutorial) {
    const std::vector<Model> rows =
        scenariosOf(areaId, timing, questId > 0 ? QuestId == questId : litesql::Expr()).all();
    std::vector<int> ids;
    for (const Model& row : rows) {
        ids.push_back(row.scenarioId);
    }
    const Scenes scenes(ids);
    std::vector<AreaMapScenarioData> due;
    for (const Model& row : rows) {
        // Outside the tutorial a scene that has been read yields null here and is left out.
        const MstScenarioModel* const scene =
            isInTutorial ? scenes.find(row.scenarioId) : scenes.findUnread(row.scenarioId);
        if (scene) {
            due.push_back({scene->scenarioId, scene->scenarioName, scene->isTransparentBackground,
                           row.isReturnToWorldMap});
        }
    }
    return due;
}

std::optional<Model> Model::createByScenarioId(int64_t scenarioId) {
    return findRows<Model>(ScenarioId == scenarioId).first();
}

int64_t Model::getAreaIdByScenarioId(int64_t scenarioId) {
    const auto row = createByScenarioId(scenarioId);
    // A negative area id is turned into 0, so callers see 0 for a missing row as well as for area
    // 0 itself.
    return row ? std::max<int64_t>(row->areaId, 0) : 0;
}

bool Model::isAreaFinishedEnterScenario(int areaId) {
    const std::vector<int> ids =
        scenariosOf(areaId, SCENARIO_TIMING_ENTER_AREA).all(&MstAreaMapScenario::scenarioId);
    const Scenes scenes(ids);
    // An area without entry scenes counts as finished; any_of alone would give false for an empty
    // list.
    return ids.empty() || std::ranges::any_of(ids, [&](int id) { return scenes.isRead(id); });
}
