#include "battle/flow/Resume.h"

#include "battle/actors/BattleSave.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Fortress.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

constexpr int kResumePause = 45;

// The party had struck, and nobody knows any more how hard: the enemies' turn comes, and neither
// their counters nor the captains answer what is lost.
void forgetAttacks(Battle& battle) {
    // The player's next turn is a new one. Where two play, the server counts them.
    battle.marks.turnActionTaken = false;
    battle.progress.waveTurns += !battle.isCoop();
    battle.memory.hasLostAttacks = true;
    battle.field.enemies.each(
        [](Actor& enemy) { enemy.enemyAI.stayByRestore = enemy.abnormalState.counterTurns != 0; });
    TeamStatus& party = battle.field.status;
    party.enemyTurnLeaderSkillFlag = true;
    // A won wave still ends by what its attacks were like.
    if (battle.field.enemies.find(&Actor::isStanding)) {
        forgetTurn(battle);
        party.wasDamaged = party.wasAngered = party.shortenSkillTurnByTakenDamage = false;
        party.healedThisTurn = party.healedLastTurn = 0;
        setStock(battle, Stock::DamageDealt, 0);
        setStock(battle, Stock::Overkill, 0);
    }
}

// Why the party has fallen, also where nobody had seen that yet.
GameOverReason reasonOfFall(const Battle& battle, DirectorState saved) {
    const GameOverReason noted = battle.field.status.gameOverReason;
    if (noted != GameOverReason::None && noted != GameOverReason::Revived) {
        return noted;
    }
    switch (saved) {
    case DirectorState::PlayerTurn:
        return battle.marks.firstAttackRequested ? GameOverReason::AfterAttack
                                                 : GameOverReason::BeforeAttack;
    case DirectorState::EnemyTurn:
    case DirectorState::EnemyTurnAfter:
    case DirectorState::SorbelHeal:
    case DirectorState::EnemyTurnPasses:
    case DirectorState::QuestEnd: return GameOverReason::None;
    default: return GameOverReason::AtTurnStart;
    }
}

}  // namespace

bool resumeTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    const auto saved = static_cast<DirectorState>(run.resumed->quest.workState.directorState);
    const std::optional<int> movieScore = keptMovieScore(*run.resumed);
    // Kept as it was set up, without the enemies of a wave.
    if (saved < DirectorState::Initialized) {
        run.resumed.reset();
        // Where two play, the partner may have had his turn since.
        if (!run.partner || !run.partner->isLoading()) {
            return false;
        }
        if (!battle.quest.multiBattleData.isTurnFirst) {
            states::holdOpening(battle);
        }
    }
    states::setUpWave(run);
    run.resumed.reset();

    const bool hasPlayerAttacked = battle.marks.firstAttackRequested;
    // The game may have been left just as the party fell.
    const bool hasFallen = battle.field.status.teamHp <= 0;
    // Or the turns had run out as one began.
    const bool isLost =
        hasFallen || battle.field.status.gameOverReason == GameOverReason::BeforeAttack;
    if (hasPlayerAttacked && saved == DirectorState::PlayerTurn && !hasFallen) {
        forgetAttacks(battle);
    }
    // A wave that fell before its first turn has that turn all the same, and a skill that had begun
    // in the last one is played.
    const bool isWon = !battle.field.enemies.find(&Actor::isStanding) &&
                       saved != DirectorState::PlayerTurnStart && !battle.marks.resumeFlag;
    // Where two play, the server knows how it stands.
    const bool isAlone = !battle.isCoop();
    const bool wasPaying = saved == DirectorState::HungryDamage;
    // Not before all last acts. Nobody takes a victory back that his partner knows of.
    const bool staysWon = isWon && areEnemiesBeaten(run) &&
                          (isAlone ? wasPaying || saved == DirectorState::AttacksEnd
                                   : hasFallen && battle.isLastWave() && isWaveFinished(battle));
    if (isAlone && saved == DirectorState::WaveBattleStart) {
        run.logic->enter(DirectorState::WaveBattleStart);
        run.logic->delay(kResumePause);
    } else if (staysWon || (isAlone && hasFallen && saved == DirectorState::EnemyTurnAfter)) {
        // Also with a fallen party, which a map may still raise. What its captains have answered
        // the enemies has felled one whose turn hasn't passed yet.
        battle.turn = Team::Enemies;
        run.logic->enter(DirectorState::AttacksEnd);
    } else if (isAlone && hasFallen && (wasPaying || saved == DirectorState::PlayerTurnEnd)) {
        // What ends the turn may still raise it.
        battle.turn = Team::Allies;
        finishTurn(run);
    } else if (isAlone && hasFallen && saved == DirectorState::AttacksEnd) {
        // The enemies had struck, and their turn still has to pass.
        battle.turn = Team::Enemies;
        run.logic->apply(endEnemiesAttacks);
        run.logic->enter(DirectorState::EnemyTurnPasses);
    } else if (isLost) {
        // Where two play, the partner has lost as well, and nobody brings the party back.
        loseBattle(run, isAlone ? reasonOfFall(battle, saved) : GameOverReason::Resumed);
    } else if (nextTurnOf(run) == DirectorState::CoopTurnStart) {
        battle.turn = Team::Allies;
        run.logic->enter(DirectorState::CoopTurnStart);
    } else if (hasPlayerAttacked || saved == DirectorState::EnemyTurn || isWon) {
        battle.turn = Team::Enemies;
        run.logic->enter(DirectorState::EnemyTurn);
        run.logic->delay(kResumePause);
    } else {
        battle.turn = Team::Allies;
        run.logic->apply(endBrokenFortress);
        const bool isTurnRunning = battle.marks.turnActionTaken || battle.marks.resumeFlag;
        run.logic->enter(isTurnRunning ? DirectorState::PlayerTurn
                                       : DirectorState::PlayerTurnStart);
        if (isTurnRunning) {
            run.logic->apply(refreshReadiness);
        }
        Actor* user =
            battle.marks.resumeFlag ? battle.field.allies.at(battle.marks.resumeValue) : nullptr;
        if (user && user->isActionSkill) {
            user->parameter.wasCaptainAtSkill = user->parameter.isLeader;
            battle.taps.hasUsedSkill = true;
            showPayment(run, *user);
            playSkill(run, *user, SkillKind::Skill, LeftMovie{movieScore});
        }
    }
    return true;
}

}  // namespace Quest
