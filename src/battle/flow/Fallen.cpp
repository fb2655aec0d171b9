#include "battle/flow/Fallen.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/Kills.h"

namespace Quest {

void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill) {
    run.battle->field.enemies.each([&](Actor& enemy) {
        if (!enemy.isStanding() || enemy.isAlive()) {
            return;
        }
        Outcome outcome;
        bookKill(*run.battle, enemy, killer, outcome);
        run.logic->show(outcome);
        letFall(run, enemy, killer, isBySkill);
    });
}

void letFall(BattleRun& run, Actor& enemy, Actor* killer, bool isBySkill) {
    CharacterScElm* const character = run.elements->character(enemy);
    if (hasDeathAct(enemy)) {
        enemy.status.actionState = ActionState::DyingActs;
        enemy.enemyAI.actState = 0;
        if (character) {
            character->show(Motion::Tired, Motion::Wait);
        }
    } else if (character) {
        character->order(orders::Fall{.killer = killer, .isBySkill = isBySkill});
    } else {
        enemy.status.actionState = ActionState::Dead;
    }
}

}  // namespace Quest
