#include "battle/actors/Battle.h"
#include "battle/flow/AttackQueue.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/States.h"
#include "battle/rules/TurnLimit.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest::states {
namespace {

// Who can act has acted.
bool haveAlliesActed(const Battle& battle) {
    return battle.field.allies.all([&battle](const Actor& ally) {
        return ally.status.actedThisTurn || !canTap(battle, ally);
    });
}

}  // namespace

bool startPlayerTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    if (hasPartyFallen(run, GameOverReason::AtTurnStart)) {
        return false;
    }
    ++battle.progress.battleTurns;
    ++battle.progress.turnsSinceContinue;
    // A voyage only misses its mission.
    if (battle.quest.voyageQuestMissionLevel <= 0 && isTurnLimitExceeded(battle)) {
        loseBattle(run, GameOverReason::BeforeAttack);
        return false;
    }
    battle.field.allies.each([](Actor& ally) { ally.status.hasAttacked = false; });
    return true;
}

bool playPlayerTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    const bool hasBegun = battle.taps.attackCount > 0;
    if (hasPartyFallen(run,
                       hasBegun ? GameOverReason::AfterAttack : GameOverReason::BeforeAttack)) {
        return false;
    }
    if (battle.taps.targetActor && !battle.taps.targetActor->isStanding()) {
        moveCursor(battle, nullptr);
    }
    if (battle.taps.areOver) {
        cutAttacksShort(battle);
    }
    if (releaseNextAttack(battle)) {
        return false;
    }
    if (isWaveWon(run)) {
        endWave(run);
    } else if (haveAlliesActed(battle) && battle.allStopped(Team::Allies)) {
        run.logic->enter(DirectorState::PlayerTurnEnd);
    } else {
        tellStory(run, StoryMoment::InTurn);
    }
    return false;
}

bool closePlayerTurn(BattleRun& run) {
    endTurn(run);
    return false;
}

}  // namespace Quest::states
