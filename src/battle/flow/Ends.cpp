#include "battle/flow/Ends.h"

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

constexpr int kTicksBetweenWaves = 20;

void startTurnAnew(Battle& battle) {
    battle.taps.startAnew();
    for (const Team team : {Team::Allies, Team::Enemies}) {
        battle.field.party(team).each([](Actor& actor) {
            actor.status.actedThisTurn = false;
            actor.status.attackRequested = false;
            actor.status.tapOrder = -1;
        });
    }
}

}  // namespace

void endTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    run.events->send(TurnEnd{battle.turn});
    startTurnAnew(battle);
    if (battle.turn == Team::Allies) {
        battle.turn = Team::Enemies;
        ++battle.progress.waveTurns;
        battle.marks.turnActionTaken = false;
        run.logic->enter(DirectorState::EnemyTurn);
        tellStory(run, StoryMoment::TurnEnds);
    } else {
        battle.turn = Team::Allies;
        battle.marks.firstAttackRequested = false;
        playBattleSE("se_quest_tap_start.ogg");
        run.logic->enter(DirectorState::EnemyTurnEnd);
    }
}

void endWave(BattleRun& run) {
    Battle& battle = *run.battle;
    run.events->send(WaveClear{});
    battle.taps.startAnew();
    if (battle.isLastWave()) {
        run.logic->enter(DirectorState::LastWaveCleared);
        return;
    }
    ++battle.progress.wave;
    run.logic->enter(DirectorState::WaveEndWait);
    run.logic->delay(kTicksBetweenWaves);
}

void loseBattle(BattleRun& run, GameOverReason reason) {
    run.battle->field.status.gameOverReason = reason;
    notBuilt("game over and continue");
    run.logic->enter(DirectorState::QuestEnd);
    run.logic->leave();
}

bool hasPartyFallen(BattleRun& run, GameOverReason reason) {
    if (run.battle->field.status.teamHp > 0) {
        return false;
    }
    loseBattle(run, reason);
    return true;
}

bool isWaveWon(const BattleRun& run) {
    const Battle& battle = *run.battle;
    return battle.field.enemies.all(&Actor::isDead) && battle.allStopped(Team::Allies);
}

}  // namespace Quest
