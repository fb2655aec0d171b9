#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Readiness.h"

namespace Quest::states {
namespace {

bool hasFallenBetweenWaves(const Battle& battle) {
    const GameOverReason reason = battle.field.status.gameOverReason;
    return reason == GameOverReason::BetweenWaves || reason == GameOverReason::AtWaveIntro;
}

}  // namespace

bool showWaveAgain(BattleRun& run) {
    return hasFallenBetweenWaves(*run.battle) || showWave(run);
}

void goOnFighting(BattleRun& run) {
    Battle& battle = *run.battle;
    GameOverReason& reason = battle.field.status.gameOverReason;
    // The beaten enemies are still there, and the way to the next wave begins anew.
    if (hasFallenBetweenWaves(battle)) {
        battle.progress.wave = std::max(0, battle.progress.wave - 1);
        battle.memory.isWaveOver = false;
    }
    // Who fell in his own turn goes on with it, unless he begins anew for a jewel.
    const bool isTurnNew =
        run.logic->state() != DirectorState::ToluResurrection ||
        (reason != GameOverReason::BeforeAttack && !battle.marks.turnActionTaken);
    reason = battle.progress.waveTurns == 0 ? GameOverReason::Revived : GameOverReason::None;
    battle.quest.continueState = {};
    playBattleMusic(battle);
    if (areEnemiesBeaten(run)) {
        battle.memory.hasTurnHarmed = true;
        battle.turn = Team::Enemies;
        run.logic->enter(DirectorState::EnemyTurn);
    } else {
        battle.turn = Team::Allies;
        run.logic->enter(isTurnNew ? nextTurnOf(run) : DirectorState::PlayerTurn);
    }
    run.logic->apply(refreshReadiness);
    saveBattle(run, SaveWay::Now);
}

}  // namespace Quest::states
