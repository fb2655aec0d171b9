/*
 * Lays a story layer over the battle and holds Wait::Story from its construction on; the first
 * tick that finds the layer finished ends the element.
 */
#include "battle/presentations/StoryScene.h"

#include "battle/data/QuestParts.h"
#include "battle/run/BattleRun.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"

namespace Quest {

StoryScene::StoryScene(BattleRun& run, const Scenario& scenario)
    : BaseScreenElement(run),
      m_layer(AdvLayer::create(scenario.id, scenario.scenarioName, scenario.transparentBackground,
                               MstAreaMapScenarioModel::getAreaIdByScenarioId(scenario.id))),
      m_isTransparent(scenario.transparentBackground),
      m_wait(run.waits->hold(Wait::Story)) {
    place(m_layer, ScreenDepth::Story);
}

bool StoryScene::stopsBattle() const {
    // Asks the layer itself, so the battle isn't stopped any longer once the layer has finished,
    // even before tick ends this.
    return !m_isTransparent && !m_layer->isFinished();
}

void StoryScene::tick() {
    if (m_layer->isFinished()) {
        end();
    }
}

}  // namespace Quest
