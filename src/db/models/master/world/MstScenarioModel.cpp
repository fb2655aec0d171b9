/*
 * Looks scenes up by id, with no regard to whether the player has read them.
 */
#include "db/models/master/world/MstScenarioModel.h"

#include "db/models/Rows.h"

std::vector<MstScenarioModel> MstScenarioModel::queryById(int scenarioId) {
    return findRows<MstScenarioModel>(ScenarioId == scenarioId).all();
}

MstScenarioModel::MypageScenarioData MstScenarioModel::getMypageScenarioData(int scenarioId) {
    const auto scenario = findRows<MstScenario>(ScenarioId == scenarioId).first();
    // An unknown id gives the default data, whose scenarioId of -1 tells the caller that there is
    // no scene.
    return scenario ? MypageScenarioData{scenario->scenarioId, scenario->scenarioName,
                                         scenario->isTransparentBackground}
                    : MypageScenarioData();
}
