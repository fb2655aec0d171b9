#include "battle/actors/Battle.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/States.h"

namespace Quest::states {

bool playEnemyTurn(BattleRun& run) {
    if (hasPartyFallen(run, GameOverReason::None)) {
        return false;
    }
    if (isWaveWon(run)) {
        endWave(run);
        return false;
    }
    run.enemyAI->tick();
    return run.enemyAI->isDone();
}

bool playEnemiesAfterTurn(BattleRun& run) {
    return !hasPartyFallen(run, GameOverReason::None);
}

bool endAttacks(BattleRun& run) {
    if (isWaveWon(run)) {
        endWave(run);
    } else {
        endTurn(run);
    }
    return false;
}

bool startNextTurn(BattleRun& run) {
    run.logic->enter(DirectorState::PlayerTurnStart);
    tellStory(run, StoryMoment::TurnBegins);
    return false;
}

}  // namespace Quest::states
