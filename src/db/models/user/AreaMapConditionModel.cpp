/*
 * Stores an area id and a quest id as two text values that are written in one call and read in one
 * call.
 */
#include "db/models/user/AreaMapConditionModel.h"

#include "db/models/StoredValue.h"

static constexpr const char* kArea = "area_map_condition_area_id";
static constexpr const char* kQuest = "area_map_condition_quest_id";

AreaMapConditionModel AreaMapConditionModel::getCondition() {
    std::map<std::string, std::string> values{{kArea, {}}, {kQuest, {}}};
    // One missing value voids both, so the caller gets the defaults, area 0 and quest -1, never a
    // mixture.
    if (!readStore(Store::Main, values) || values[kArea].empty() || values[kQuest].empty()) {
        return {};
    }
    return {fromStored<int>(values[kArea]), fromStored<int>(values[kQuest])};
}

void AreaMapConditionModel::setCondition(int areaId, int questId) {
    writeStore(Store::Main, {{kArea, toStored(areaId)}, {kQuest, toStored(questId)}}, Write::Later);
}
