/*
 * Finds limit break steps by number of compositions, by step or all together. Each way first
 * passes its rows through started(), so steps that begin later stay hidden.
 */
#include "db/models/master/character/MstLevelLimitBreakModel.h"

#include <limits>

#include "db/models/MasterTable.h"

using Model = MstLevelLimitBreakModel;

static auto& table() {
    static MasterTable<Model, &Model::step> table;
    return table;
}

// The pointers lead into the rows passed in, so the callers copy what they return.
static std::vector<const Model*> started(const auto& rows, int64_t now) {
    std::vector<const Model*> steps;
    for (const Model& row : rows) {
        if (row.startAt.value() <= now) {
            steps.push_back(&row);
        }
    }
    return steps;
}

std::optional<Model> Model::getLevelLimitBreakModelFromCount(int count, int64_t now) {
    std::optional<Model> reached;
    // The last match wins, which relies on allByKey going up by step: if steps 1, 2 and 3 need 5,
    // 10 and 20, a count of 12 gives step 2.
    for (const Model* const step : started(table().allByKey(), now)) {
        if (step->compositionCount <= count) {
            reached.emplace(*step);
        }
    }
    return reached;
}

std::optional<Model> Model::getLevelLimitBreakModelFromStep(int step, int64_t now) {
    for (const Model* const row : started(table().of(step), now)) {
        // Step 0 never gives a row, even if the table has one.
        if (step != 0) {
            return *row;
        }
    }
    return std::nullopt;
}

std::optional<Model> Model::getMaxLevelLimitBreakModel(int64_t now) {
    // No required count is above this limit, so the last started step is the result.
    return getLevelLimitBreakModelFromCount(std::numeric_limits<int>::max(), now);
}

std::vector<Model> Model::getLevelLimitBreakModelAll(int64_t now) {
    std::vector<Model> models;
    for (const Model* const step : started(table().all(), now)) {
        models.push_back(*step);
    }
    return models;
}
