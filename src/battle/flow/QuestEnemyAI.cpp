#include "battle/flow/QuestEnemyAI.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/StateKinds.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Waits.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/skills/SkillEngine.h"
#include "sound/SoundManager.h"

namespace Quest {
namespace {

// How far an enemy is with what it does of its own accord.
enum ActState { CHOOSES = 0, HAS_ACTED = 6 };

// Turns after which an enemy attacks never count further than this.
constexpr int kMostTurns = 99;

bool standsStill(const Actor& enemy) {
    return !enemy.isStanding() || enemy.status.actedThisTurn || enemy.isBound() ||
           enemy.motion == Motion::Wait || enemy.motion == Motion::Tired;
}

bool isAboutToAttack(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Requested;
}

bool mayAttack(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Idle && !enemy.status.actedThisTurn;
}

bool attacksAgain(const Actor& enemy) {
    return enemy.status.actionState == ActionState::Idle && enemy.enemyAI.afterActPending;
}

bool mayAct(const Actor& enemy) {
    return enemy.enemyAI.actState == CHOOSES &&
           (enemy.isStanding() || enemy.status.actionState == ActionState::DyingActs);
}

// Its effects that help are for itself.
bool helpsEnemies(const SkillEffect& effect) {
    constexpr int kHealing = 2;
    const EffectInfo& info = infoOf(static_cast<EffectType>(effect.type));
    const StateSide side = infoOf(info.enemyState).side;
    return info.enemyHit == kHealing || side == StateSide::Enemies || side == StateSide::Enemy;
}

}  // namespace

QuestEnemyAI::QuestEnemyAI(BattleRun& run) : m_run(run) {
    m_run.events->addListener<FinishAttack>(this);
    m_run.events->addListener<FinishSkill>(this);
    m_run.events->addListener<Revival>(this);
    m_run.events->addListener<TurnEnd>(this);
    m_run.events->addListener<WaveClear>(this);
}

bool QuestEnemyAI::isWaiting() const {
    return m_run.waits->any({Wait::Message, Wait::Skill, Wait::Change, Wait::Choice}) ||
           !m_run.battle->field.enemies.all(standsStill) ||
           m_run.battle->field.enemies.find(isAboutToAttack);
}

void QuestEnemyAI::tick() {
    Party& enemies = m_run.battle->field.enemies;
    if (!m_hasBegun) {
        beginTurn();
    }
    if (isWaiting() || act({})) {
        return;
    }
    if (Actor* next = enemies.find(mayAttack)) {
        attack(*next);
    } else if (enemies.find(attacksAgain) && m_run.battle->allStopped(Team::Enemies)) {
        enemies.each([](Actor& enemy) {
            if (std::exchange(enemy.enemyAI.afterActPending, false) && enemy.isStanding()) {
                enemy.status.actedThisTurn = false;
            }
        });
    }
}

void QuestEnemyAI::beginTurn() {
    m_hasBegun = true;
    Outcome outcome;
    m_run.battle->field.enemies.each([&](Actor& enemy) {
        const bool isDying = enemy.status.actionState == ActionState::DyingActs;
        const bool acts = beginActing(*m_run.battle, enemy, outcome) || isDying;
        enemy.enemyAI.actState = acts ? CHOOSES : HAS_ACTED;
        enemy.status.actedThisTurn = isDying;
        if (!acts) {
            giveUp(enemy);
        }
    });
    m_run.logic->show(outcome);
}

bool QuestEnemyAI::act(std::optional<BehaviorTrigger> answered) {
    Battle& battle = *m_run.battle;
    Actor* const enemy = battle.field.enemies.find(mayAct);
    if (!enemy) {
        return false;
    }
    const bool isDying = enemy->status.actionState == ActionState::DyingActs;
    const BehaviorTrigger trigger =
        isDying ? BehaviorTrigger::Death : answered.value_or(BehaviorTrigger::Turn);
    const EnemyChoice choice = chooseAct(battle, *enemy, trigger);
    if (!choice.announcement.empty()) {
        say(*enemy, choice.announcement, {});
        SoundManager::playVOICE(choice.voice);
    }
    if (choice.isLast) {
        enemy->enemyAI.actState = HAS_ACTED;
    }
    if (choice.endsTurn && !answered) {
        giveUp(*enemy);
    }
    perform(*enemy, choice.act);
    if (isDying && choice.isLast) {
        finishDying(*enemy);
    }
    return true;
}

void QuestEnemyAI::perform(Actor& enemy, const EnemyAct& act) {
    tellPartner(m_run, enemy, act);
    EnemyAI& ai = enemy.enemyAI;
    switch (act.behaviorType) {
    case ActKind::Speech:
    case ActKind::Talk:
        say(enemy, act.message, act);
        SoundManager::playVOICE(act.voice);
        break;
    case ActKind::Skill: useSkill(enemy, act); break;
    case ActKind::Twice: ai.afterActPending = true; break;
    case ActKind::Charge:
        // The second time it uses what it has charged.
        if (!std::exchange(ai.isCharging, true)) {
            ai.chargeCoefficient = act.coefficient;
            enemy.status.chanceSlot = static_cast<Slot>(enemy.attributeInForce());
            enemy.status.hasChanceSlot = true;
        }
        break;
    case ActKind::RunAway:
        if (CharacterScElm* character = m_run.elements->character(enemy)) {
            character->order(orders::RunAway{act.posX, act.posY, act.frameNum});
        }
        break;
    default: break;
    }
}

void QuestEnemyAI::useSkill(Actor& enemy, const EnemyAct& act) {
    Battle& battle = *m_run.battle;
    if (!act.effects.empty()) {
        Actor* const ally = chooseAnyTarget(battle, enemy);
        enemy.target = helpsEnemies(act.effects.front()) || !ally ? &enemy : ally;
    }
    enemy.actSkill = Skill();
    enemy.actSkill.name = act.name;
    enemy.actSkill.voice = act.voice;
    enemy.actSkill.isUnique = act.unique;
    enemy.actSkill.conditions = act.conditions;
    enemy.actSkill.effects = act.effects;
    const SkillEngine engine(battle);
    if (std::ranges::any_of(act.effects, [&](const SkillEffect& effect) {
            return engine.hasTarget(enemy, effect);
        })) {
        playSkill(m_run, enemy, SkillKind::Skill);
    }
}

void QuestEnemyAI::say(const Actor& enemy, const std::string& text, const EnemyAct& act) {
    if (!text.empty()) {
        const engine::Point point(static_cast<float>(act.posX), static_cast<float>(act.posY));
        m_run.elements->add<SpeechBalloon>(enemy, text, point, act.wait);
    }
}

void QuestEnemyAI::finishDying(Actor& enemy) {
    if (CharacterScElm* character = m_run.elements->character(enemy)) {
        character->order(orders::Fall{});
    } else {
        enemy.status.actionState = ActionState::Dead;
    }
}

void QuestEnemyAI::attack(Actor& enemy) {
    Actor* target = chooseTarget(*m_run.battle, enemy);
    CharacterScElm* character = m_run.elements->character(enemy);
    if (!target || !character) {
        giveUp(enemy);
        return;
    }
    enemy.target = target;
    enemy.status.aiAttackCount += enemy.enemyAI.afterActPending ? 0 : 1;
    Tap tap;
    tap.attacker = &enemy;
    tap.target = target;
    enemy.status.attackRequested = false;
    enemy.status.waitMark = -1;
    character->order(orders::Attack{orders::AttackKind::Plain, tap});
}

void QuestEnemyAI::giveUp(Actor& enemy) {
    enemy.status.actedThisTurn = true;
    m_run.events->send(FinishAttack{&enemy});
}

bool QuestEnemyAI::isDone() const {
    const Battle& battle = *m_run.battle;
    const auto hasActed = [](const Actor& enemy) {
        return !mayAct(enemy) && (!enemy.isStanding() ||
                                  (enemy.status.actedThisTurn && !enemy.enemyAI.afterActPending));
    };
    return m_hasBegun && battle.field.enemies.all(hasActed) && battle.allStopped(Team::Enemies) &&
           !m_run.waits->any({Wait::Message, Wait::Skill});
}

bool QuestEnemyAI::hasPreemptiveAct() const {
    return m_run.battle->field.enemies.find(
        [](const Actor& enemy) { return enemy.isStanding() && strikesFirst(enemy); });
}

void QuestEnemyAI::startWave() {
    if (!hasPreemptiveAct()) {
        return;
    }
    // The turn at the wave's beginning doesn't count for the others.
    m_run.battle->field.enemies.each([](Actor& enemy) {
        int& turns = enemy.enemyAI.attackTurns;
        enemy.abnormalState.preemptiveFlag = strikesFirst(enemy);
        turns = strikesFirst(enemy) ? 0 : std::clamp(turns + 1, -1, kMostTurns);
    });
}

void QuestEnemyAI::callFor(BehaviorTrigger trigger) {
    const Battle& battle = *m_run.battle;
    const auto answers = [&](const Actor& enemy) {
        return enemy.isStanding() && hasBehaviour(battle, enemy, trigger);
    };
    if (battle.field.enemies.find(answers)) {
        m_called.push_back(trigger);
        m_run.battle->field.enemies.each([](Actor& enemy) {
            enemy.enemyAI.actState = CHOOSES;
            enemy.enemyAI.turnUseCounts.clear();
        });
        m_run.logic->interrupt(DirectorState::SkillBreaking);
    }
}

bool QuestEnemyAI::answer() {
    if (m_called.empty()) {
        return true;
    }
    if (!isWaiting() && !act(m_called.front())) {
        m_called.erase(m_called.begin());
        m_run.battle->field.enemies.each([](Actor& enemy) { enemy.enemyAI.actState = CHOOSES; });
    }
    return m_called.empty();
}

void QuestEnemyAI::hear(const FinishAttack& event) {
    if (!event.attacker || event.attacker->team != Team::Enemies) {
        return;
    }
    EnemyAI& ai = event.attacker->enemyAI;
    if (ai.attackTurns == 0 && event.attacker->abnormalState.amoramTurns <= 0) {
        ai.attackTurns = ai.attackInterval;
    }
}

void QuestEnemyAI::hear(const FinishSkill& event) {
    if (!event.user || event.user->team != Team::Allies || event.kind == SkillKind::Ship) {
        return;
    }
    m_run.battle->field.enemies.each(
        [&event](Actor& enemy) { enemy.enemyAI.breakingSourceIndex = event.user->slotIndex; });
    callFor(event.kind == SkillKind::Exceed ? BehaviorTrigger::OnExceed : BehaviorTrigger::OnSkill);
    callFor(BehaviorTrigger::OnState);
}

void QuestEnemyAI::hear(const Revival& event) {
    m_hasBegun = false;
}

void QuestEnemyAI::hear(const TurnEnd& event) {
    m_hasBegun = false;
}

void QuestEnemyAI::hear(const WaveClear& event) {
    m_hasBegun = false;
    m_called.clear();
}

}  // namespace Quest
