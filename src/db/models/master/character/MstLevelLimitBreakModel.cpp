#include "db/models/master/character/MstLevelLimitBreakModel.h"

#include <limits>

#include "db/models/MasterTable.h"

using Model = MstLevelLimitBreakModel;

static auto& table() {
    static MasterTable<Model, &Model::step> table;
    return table;
}

static std::vector<const Model*> started(const auto& rows) {
    const int64_t now = Clock::wallSeconds();
    std::vector<const Model*> steps;
    for (const Model& row : rows) {
        if (row.startAt.value() <= now) {
            steps.push_back(&row);
        }
    }
    return steps;
}

std::optional<Model> Model::getLevelLimitBreakModelFromCount(int count) {
    std::optional<Model> reached;
    for (const Model* const step : started(table().allByKey())) {
        if (step->compositionCount <= count) {
            reached.emplace(*step);
        }
    }
    return reached;
}

std::optional<Model> Model::getLevelLimitBreakModelFromStep(int step) {
    for (const Model* const row : started(table().of(step))) {
        if (step != 0) {
            return *row;
        }
    }
    return std::nullopt;
}

std::optional<Model> Model::getMaxLevelLimitBreakModel() {
    return getLevelLimitBreakModelFromCount(std::numeric_limits<int>::max());
}

std::vector<Model> Model::getLevelLimitBreakModelAll() {
    std::vector<Model> models;
    for (const Model* const step : started(table().all())) {
        models.push_back(*step);
    }
    return models;
}
