#include "battle/flow/Fallen.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/rules/EnemyChoices.h"

namespace Quest {

void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill) {
    run.battle->field.enemies.each([&](Actor& enemy) {
        if (!enemy.isStanding() || enemy.isAlive()) {
            return;
        }
        if (hasDeathAct(enemy)) {
            // It falls when it has acted, in the enemies' turn.
            enemy.status.actionState = ActionState::DyingActs;
            return;
        }
        if (CharacterScElm* character = run.elements->character(enemy)) {
            character->order(orders::Fall{.killer = killer, .isBySkill = isBySkill});
        } else {
            enemy.status.actionState = ActionState::Dead;
        }
    });
}

}  // namespace Quest
