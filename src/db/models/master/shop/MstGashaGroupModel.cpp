/*
 * Picks the gacha that a player meets at each step. getSteps() loads the rows in step order and
 * has keepStepsOfLoop() choose between first-time and later gachas; createStepUpGashaFromId()
 * searches that filtered list. The other two lookups read the table directly, so they neither
 * filter by loop nor set lastStep.
 */
#include "db/models/master/shop/MstGashaGroupModel.h"

#include <map>
#include <set>

#include "db/master/MstGasha.h"
#include "db/models/Rows.h"
#include "db/models/master/shop/MstGashaModel.h"

using Model = MstGashaGroupModel;

static Rows<Model> stepsOf(int64_t parentGashaId) {
    return findRows<Model>(Model::ParentGashaId == parentGashaId).orderBy(Model::Step);
}

// Takes out the steps that the player doesn't meet, and those whose gacha isn't there yet.
static void keepStepsOfLoop(std::vector<Model>& steps, int loops) {
    std::vector<int> gashaIds;
    for (const Model& step : steps) {
        gashaIds.push_back(step.gashaId);
    }
    std::map<int64_t, bool> isOnlyFirst;
    for (const auto& gasha : findRows<MstGashaModel>(MstGashaModel::UniqueId.in(gashaIds)).all()) {
        isOnlyFirst.emplace(gasha.uniqueId, gasha.isOnlyFirstGasha());
    }
    // Has to come first: from here on isOnlyFirst has an entry for each step left, so [] below
    // only reads and doesn't insert.
    std::erase_if(steps, [&](const Model& step) { return !isOnlyFirst.contains(step.gashaId); });

    // If step 1 has gacha 10 for the first time and gacha 11 otherwise, loops 0 keeps 10 and loops
    // 1 keeps 11. A step without a first-time gacha keeps its own either way.
    std::set<int> replacedSteps;
    for (const Model& step : steps) {
        if (isOnlyFirst[step.gashaId]) {
            replacedSteps.insert(step.step);
        }
    }
    std::erase_if(steps, [&](const Model& step) {
        return isOnlyFirst[step.gashaId] ? loops > 0
                                         : loops <= 0 && replacedSteps.contains(step.step);
    });
}

std::vector<Model> Model::getSteps(int64_t parentGashaId, int loops) {
    std::vector<Model> steps = stepsOf(parentGashaId).all();
    if (!steps.empty()) {
        keepStepsOfLoop(steps, loops);
    }
    return steps;
}

std::optional<Model> Model::createStepUpGashaFromId(int64_t parentGashaId, int step, int loops) {
    const std::vector<Model> steps = getSteps(parentGashaId, loops);
    // A copy, because lastStep is set on it. With steps 1, 2 and 4, asking for 3 gives step 4 with
    // lastStep 4, and asking for 5 gives nothing.
    for (Model found : steps) {
        if (found.step >= step) {
            found.lastStep = steps.back().step;
            return found;
        }
    }
    return std::nullopt;
}

std::optional<Model> Model::createCurrentStepUpGashaFromId(int64_t parentGashaId, int step) {
    return findRows<Model>(ParentGashaId == parentGashaId && Step == step).first();
}

std::optional<Model> Model::createStepUpGashaFromParentGashaId(int64_t parentGashaId) {
    return stepsOf(parentGashaId).first();
}
