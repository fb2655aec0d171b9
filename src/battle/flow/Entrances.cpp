#include "battle/flow/Entrances.h"

#include "battle/actors/Battle.h"
#include "battle/bars/EnemyBar.h"
#include "battle/characters/AppearStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/CharacterShadow.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/EnemyStates.h"
#include "battle/signs/EnemyTurnNumber.h"

namespace Quest {

void showEnemy(BattleRun& run, const engine::Ref<Actor>& enemy) {
    auto* character = run.elements->add<CharacterScElm>(enemy);
    // Copies take the place of those who are there already.
    if (!enemy->isPartners) {
        character->addStep(std::make_unique<AppearStep>(*character));
    }
    EnemyBar::arrange(run.battle->fieldOf(*enemy).enemies);
    run.elements->add<CharacterShadow>(enemy);
    run.elements->add<EnemyBar>(enemy);
    run.elements->add<EnemyTurnNumber>(enemy);
    run.elements->add<EnemyStates>(enemy);
}

}  // namespace Quest
