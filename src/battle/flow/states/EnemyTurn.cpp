#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Bomb.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/TurnChange.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Fortress.h"
#include "battle/special/Readiness.h"
#include "battle/special/Toys.h"

namespace Quest::states {
namespace {

// Who is falling or runs off may be gone before what was announced takes effect.
bool hasOpponents(const BattleRun& run) {
    return run.battle->field.enemies.find(&Actor::isStanding);
}

}  // namespace

bool playEnemyTurn(BattleRun& run) {
    if (loseIfFallen(run, GameOverReason::None)) {
        return false;
    }
    if (isWaveWon(run)) {
        winWave(run);
        return false;
    }
    run.enemyAI->tick();
    return run.enemyAI->isDone();
}

bool playEnemiesAfterTurn(BattleRun& run) {
    if (loseIfFallen(run, GameOverReason::None)) {
        return false;
    }
    tellStory(run, StoryMoment::InTurn);
    // From here on conditions see what the attacks have left.
    run.battle->field.status.settleHealth();
    if (hasOpponents(run)) {
        run.logic->apply(answerEnemiesAttacks);
        fellTheBeaten(run, nullptr, true);
    }
    return true;
}

void announceFreedToy(BattleRun& run) {
    if (const Actor* const carrier = carrierOfFreed(*run.battle)) {
        playCutIn(run, *carrier, CutInKind::ReleasedToy);
    }
}

void announceEndOfTurn(BattleRun& run) {
    if (hasOpponents(run)) {
        showBlowsAfterEnemies(run);
    }
}

bool endAttacks(BattleRun& run) {
    // Of a won wave the souls heal as it ends.
    if (run.battle->field.enemies.find(&Actor::isLeft)) {
        // Also the souls of those whom the blows have just felled.
        if (!letSoulsFly(run)) {
            return false;
        }
        run.logic->apply(endEnemiesAttacks);
        fellTheBeaten(run, nullptr, true);
    }
    return true;
}

void healAfterAttacks(BattleRun& run) {
    // Whoever was the last one to fall has won the wave for the party.
    if (isEnemyFalling(run)) {
        return;
    }
    if (isWaveWon(run)) {
        winWave(run);
    } else {
        announceFreedToy(run);
        run.logic->enter(hasCollected(*run.battle) ? DirectorState::SorbelHeal
                                                   : DirectorState::EnemyTurnPasses);
    }
}

bool healCollected(BattleRun& run) {
    run.logic->apply(Quest::healCollected);
    return true;
}

void goOnAfterHealing(BattleRun& run) {
    isWaveWon(run) ? finishWave(run) : run.logic->enter(DirectorState::EnemyTurnPasses);
}

bool passEnemyTurn(BattleRun& run) {
    finishTurn(run);
    return false;
}

bool hurtParty(BattleRun& run) {
    run.logic->apply(hurtItself);
    return true;
}

bool explodeBombs(BattleRun& run) {
    for (Bomb* bomb : run.elements->all<Bomb>()) {
        bomb->explode();
    }
    run.logic->apply(Quest::explodeBombs);
    return true;
}

bool applyMapEffect(BattleRun& run) {
    run.logic->apply(Quest::applyMapEffect);
    return true;
}

void announceHelp(BattleRun& run) {
    if (std::exchange(run.battle->memory.hasHelpCome, false)) {
        playBattleSE("se_quest_targetchange.ogg");
    }
}

bool startNextTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    if (isEnemyFalling(run)) {
        return false;
    }
    const bool isAnyLeft = battle.field.enemies.find(&Actor::isStanding);
    battle.memory.hasTurnHarmed = !isAnyLeft;
    // From here on nobody would live through the lost attacks again.
    battle.memory.hasLostAttacks = false;
    run.logic->apply(endBrokenFortress);
    // What has hurt the party since its turn counts for the next one.
    battle.field.status.settleHealth();
    saveBattle(run);
    announceHelp(run);
    if (!isAnyLeft) {
        // Whoever still has a last act does it in a turn of the enemies.
        battle.turn = Team::Enemies;
        run.logic->enter(DirectorState::EnemyTurn);
    } else if (std::exchange(battle.marks.turnActionTaken, false)) {
        // The player's turn goes on in which the party had fallen.
        run.logic->apply(refreshReadiness);
        run.logic->enter(DirectorState::PlayerTurn);
    } else if (run.partner && battle.progress.waveTurns == 0 &&
               run.partner->turns().isTurnOf(TurnKeeper::Who::Me)) {
        // That was the enemies' opening; the turn goes on with the player.
        run.partner->settle();
        run.elements->add<TurnChange>(true);
        run.logic->enter(DirectorState::PlayerTurnStart);
    } else {
        run.logic->enter(nextTurnOf(run));
    }
    tellStory(run, StoryMoment::TurnBegins);
    return false;
}

}  // namespace Quest::states
