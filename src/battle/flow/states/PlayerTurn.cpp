#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/TotalDamage.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/Interludes.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/Stories.h"
#include "battle/flow/TapRequests.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/rules/TurnLimit.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Hunger.h"
#include "battle/special/Toys.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest::states {
namespace {

// All who can act have done so.
bool haveAlliesActed(const Battle& battle) {
    return battle.field.allies.all([&battle](const Actor& ally) {
        return ally.status.actedThisTurn || !canTap(battle, ally);
    });
}

// Skills alone have beaten all enemies, and some of them still act once more.
bool isLeftToLastActs(const BattleRun& run) {
    return !run.battle->marks.firstAttackRequested && !isEnemyFalling(run) &&
           !run.battle->field.enemies.find(&Actor::isStanding);
}

// Whoever was tapped while he changed his form strikes only after that, and a fortress once it has
// moved aside.
bool isAttackDue(const BattleRun& run) {
    const auto isAtWork = [&run](const QueuedAttack& attack) {
        const Actor* const attacker = attack.attacker.get();
        const CharacterScElm* const character = attacker && !attacker->status.actedThisTurn
                                                    ? run.elements->character(*attacker)
                                                    : nullptr;
        return character && !character->isIdle();
    };
    return std::ranges::any_of(run.battle->taps.alliesAttacks, isAtWork) ||
           std::ranges::any_of(run.elements->all<StatusChip>(), &StatusChip::holdsTap);
}

// Also those who are left may stay where they are: a turn ends once nobody is tapped any more.
bool hasPartyFinished(const BattleRun& run, bool hasBegun) {
    const Battle& battle = *run.battle;
    const bool isNobodyLeft =
        haveAlliesActed(battle) || (tapsLeft(battle) == 0 && isLastTap(battle));
    return battle.allStopped(Team::Allies) &&
           (isNobodyLeft || isLeftToLastActs(run) ||
            (hasBegun && battle.allStopped(Team::Enemies))) &&
           !isAttackDue(run);
}

// Captains answer states also when no skill has brought them, but not between two attacks. What a
// skill brings is answered along with the skill, once that is over, and what attacks bring that win
// the wave, or the partner's victory, in the next one.
bool owesAnswerToState(const BattleRun& run) {
    return mayAnswer(*run.battle, CaptainTrigger::OnState) && !run.waits->any({Wait::Skill}) &&
           run.battle->field.enemies.find(&Actor::isLeft) &&
           (run.battle->taps.attackCount == 0 || hasPartyFinished(run, true));
}

// Between attacks he waits until all else has come to rest.
bool isSupporterDue(const BattleRun& run) {
    const bool mayCome = run.battle->taps.attackCount == 0 ||
                         !run.waits->any({Wait::PartyBar, Wait::Resist, Wait::Choice, Wait::Skill,
                                          Wait::Exchange, Wait::Change, Wait::Entrance});
    return mayCome && !areEnemiesBeaten(run) && nextSupported(*run.battle);
}

// Nobody can be tapped while a supporter is there, so those who strike stand still.
class Standstill : public BaseScreenElement {
public:
    explicit Standstill(BattleRun& run) : BaseScreenElement(run), m_pause(run.elements->pause()) {}

    void tick() override {
        if (m_run.logic->mainState() == m_run.logic->state()) {
            end();
        }
    }

private:
    ScreenElementManager::Pause m_pause;
};

// The attack that breaks a chain may be the last that can be made at all.
void noteEndOfTaps(Battle& battle) {
    TapTurn& taps = battle.taps;
    const Actor* attacking = taps.currentAttacker.get();
    if (attacking && judge(*attacking) == Timing::Impossible &&
        taps.alliesAttackIndex == taps.alliesAttacks.size() && isLastTap(battle)) {
        taps.areOver = true;
    }
}

// His partner has waited long enough, whatever menu is open here.
bool hasPlayerSlept(const BattleRun& run) {
    return run.partner && !run.battle->marks.firstAttackRequested &&
           !run.waits->any({Wait::Skill, Wait::Change, Wait::Choice}) &&
           !run.partner->isRequesting() && run.partner->clocks().isLate();
}

void passTurnOn(BattleRun& run) {
    run.partner->clocks().noteAlert();
    run.events->send(HideHelp{});
}

// The best moment for a toy to follow. A paralysed attacker never comes to it.
bool isMomentForToys(const Actor& striking) {
    constexpr int kPatience = BattleRun::TICKS_PER_SECOND;
    return isParalysed(striking) ? striking.motionFrame >= kPatience
                                 : judge(striking) == Timing::Perfect;
}

bool isAnybodyLeftToStrike(const Battle& battle) {
    return battle.field.enemies.find(&Actor::isStanding);
}

// Toys are tapped by nobody: each strikes at the best moment of the one before it.
void tapForToys(BattleRun& run) {
    const Battle& battle = *run.battle;
    Actor* const striking = battle.taps.currentAttacker.get();
    const bool isStriking = striking && striking->status.actionState == ActionState::Attacking;
    if (isStriking ? !isMomentForToys(*striking) : !battle.allStopped(Team::Allies)) {
        return;
    }
    Actor* const next = isAnybodyLeftToStrike(battle) ? nextToy(*run.battle) : nullptr;
    if (next) {
        run.taps->attack(*next);
    } else if (isStriking && striking->uniqueAbnormalState.toyTurns > 0 && isLastTap(battle) &&
               striking->lastStopTiming == Timing::None) {
        run.taps->lastTap(*striking, striking->target.get());
    }
}

// Who is hungry is tapped by nobody: he strikes after all others, at the best moment of the one
// before him.
void tapForHungry(BattleRun& run) {
    Actor* const striking = run.battle->taps.currentAttacker.get();
    if (!striking || !striking->isHungry() ||
        striking->status.actionState != ActionState::Attacking ||
        striking->lastStopTiming != Timing::None || judge(*striking) != Timing::Perfect) {
        return;
    }
    Actor* const next = isAnybodyLeftToStrike(*run.battle) ? nextHungry(*run.battle) : nullptr;
    next ? run.taps->attack(*next) : run.taps->lastTap(*striking, striking->target.get());
}

bool startHungryAttack(BattleRun& run) {
    const bool mayStrike =
        run.battle->field.status.teamHp > 0 && isAnybodyLeftToStrike(*run.battle);
    Actor* const first = mayStrike ? nextHungry(*run.battle) : nullptr;
    if (first) {
        run.battle->taps.clearAttacks();
        run.battle->taps.attackCount = 0;
        run.battle->taps.currentAttacker = nullptr;
        run.taps->attack(*first);
    }
    return first;
}

// The turn's total has been read; an enemy may begin his attack under it.
bool isTotalOver(const BattleRun& run) {
    const auto isAboutToStrike = [](const Actor& enemy) {
        return enemy.isStanding() && enemy.enemyAI.attackTurns == 1;
    };
    return !run.waits->any({Wait::Total}) ||
           (!run.isLesson && run.battle->field.enemies.find(isAboutToStrike));
}

}  // namespace

void letEnemiesReact(BattleRun& run) {
    if (run.battle->field.status.teamHp > 0) {
        // Whoever leaves the game in this turn comes back to its beginning.
        saveBattle(run);
        drawCrewGuts(*run.battle);
        run.enemyAI->reactToTurn();
    }
}

bool startPlayerTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    if (loseIfFallen(run, GameOverReason::AtTurnStart)) {
        return false;
    }
    if (isEnemyFalling(run)) {
        return false;
    }
    // Skills have beaten all before anybody had a turn.
    const bool isWaveOver = areEnemiesBeaten(run);
    if (!isWaveOver && !battle.memory.weighsOccasions) {
        run.logic->apply(openTurn);
    }
    if (!isWaveOver && letCaptainAnswer(run, {CaptainTrigger::SpecificCondition})) {
        return false;
    }
    ++battle.progress.battleTurns;
    ++battle.progress.turnsSinceContinue;
    // On a voyage too many turns only miss the mission.
    if (battle.quest.voyageQuestMissionLevel <= 0 && isTurnLimitExceeded(battle)) {
        loseBattle(run, GameOverReason::BeforeAttack);
        return false;
    }
    if (isWaveOver) {
        return true;
    }
    battle.memory.hasSkippedTurn = run.partner && run.partner->turns().hasSkipped();
    run.logic->apply(beginTurn);
    announceHelp(run);
    if (run.partner) {
        run.partner->startClock();
    }
    return true;
}

bool playPlayerTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    const bool hasBegun = battle.taps.attackCount > 0;
    if (loseIfFallen(run, hasBegun ? GameOverReason::AfterAttack : GameOverReason::BeforeAttack)) {
        return false;
    }
    if (owesAnswerToState(run)) {
        run.logic->interrupt(DirectorState::ActivateJsonFromAbnormalState);
        return false;
    }
    if (isSupporterDue(run)) {
        if (hasBegun) {
            run.elements->add<Standstill>();
        }
        run.logic->interrupt(DirectorState::SupportSkillEffect);
        return false;
    }
    keepCursor(battle);
    tapForToys(run);
    noteEndOfTaps(battle);
    if (battle.taps.areOver) {
        cutAttacksShort(battle);
    }
    const bool hasSlept = hasPlayerSlept(run);
    if (releaseNextAttack(battle)) {
        return false;
    }
    if (run.logic->isBusy() && !hasSlept) {
        if (run.waits->any({Wait::Skill})) {
            tellStory(run, StoryMoment::InTurn);
        }
        return false;
    }
    if (battle.allStopped(Team::Allies) && battle.field.allies.find(isExceedNew)) {
        run.logic->interrupt(DirectorState::CanExceedSkillEffect);
        return false;
    }
    if (isWaveWon(run)) {
        winWave(run);
    } else if (hasPartyFinished(run, hasBegun) || hasSlept) {
        // A supporter who has only waited for his moment doesn't miss the turn.
        if (!hasSlept && nextSupported(battle)) {
            return false;
        }
        if (hasSlept) {
            passTurnOn(run);
        }
        noteTurnDamage(battle);
        // Who is hungry strikes outside of the turn.
        addTurnUp(battle);
        showTotalDamage(run);
        run.logic->enter(DirectorState::PlayerTurnEnd);
        tellStory(run, StoryMoment::InTurn);
    } else {
        tellStory(run, StoryMoment::InTurn);
    }
    return false;
}

bool closePlayerTurn(BattleRun& run) {
    run.logic->apply([](Battle& battle, Outcome& outcome) {
        endPartysAttacks(battle, false, outcome);
        landJumps(battle, outcome);
    });
    fellTheBeaten(run, nullptr, true);
    return true;
}

void goOnAfterPlayerTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    tapForHungry(run);
    if (releaseNextAttack(battle) || !battle.allStopped(Team::Allies) || isAttackDue(run) ||
        startHungryAttack(run) || !isTotalOver(run)) {
        return;
    }
    if (paysForHunger(battle)) {
        run.logic->enter(DirectorState::HungryDamage);
    } else {
        finishTurn(run);
    }
}

bool payForHunger(BattleRun& run) {
    run.logic->apply(Quest::payForHunger);
    return true;
}

void goOnAfterHunger(BattleRun& run) {
    // If the turn's damage is noted, hunger was paid as the turn ended, else for a won wave.
    run.battle->field.status.lastTurnDamageRecorded ? finishTurn(run) : winWave(run);
}

}  // namespace Quest::states
