/*
 * Serves the level rows of a skill pattern from a table grouped by pattern, and searches that
 * group for a level or for the level that a number of points falls in.
 */
#include "db/models/master/arena/MstPiratesSkillLevelModel.h"

#include "db/models/MasterTable.h"

using Model = MstPiratesSkillLevelModel;

static KeyedRows<Model> levelsOf(int pattern) {
    // Static, so that calls share one table instead of building it each time.
    static MasterTable<Model, &Model::pattern> table;
    return table.of(pattern);
}

std::optional<Model> Model::getModel(int pattern, int level) {
    for (const Model& row : levelsOf(pattern)) {
        if (row.level == level) {
            return row;
        }
    }
    return std::nullopt;
}

std::vector<Model> Model::getModels(int pattern) {
    const auto levels = levelsOf(pattern);
    return {levels.begin(), levels.end()};
}

std::optional<Model> Model::getModelFromCurrentExp(int pattern, int points) {
    for (const Model& row : levelsOf(pattern)) {
        // Both ends count: a row from 100 to 199 matches 100 and 199, but not 200.
        if (row.minRequiredZurovezEraroPoint <= points &&
            points <= row.maxRequiredZurovezEraroPoint) {
            return row;
        }
    }
    return std::nullopt;
}

int Model::getLimitPoint(int pattern, int level) {
    const auto row = getModel(pattern, level);
    return row ? row->minRequiredZurovezEraroPoint.value() : 0;
}
