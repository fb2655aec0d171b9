#include "battle/flow/QuestEnemyAI.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {
namespace {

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

Actor* chooseAlly(Battle& battle) {
    std::vector<Actor*> allies;
    battle.field.allies.each([&allies](Actor& ally) {
        if (ally.isStanding() && !ally.isBlownAway()) {
            allies.push_back(&ally);
        }
    });
    return allies.empty() ? nullptr : allies[battle.random.below(static_cast<int>(allies.size()))];
}

}  // namespace

QuestEnemyAI::QuestEnemyAI(BattleRun& run) : m_run(run) {
    m_run.events->addListener<FinishAttack>(this);
    m_run.events->addListener<FinishSkill>(this);
    m_run.events->addListener<Revival>(this);
    m_run.events->addListener<TurnEnd>(this);
    m_run.events->addListener<WaveClear>(this);
}

void QuestEnemyAI::tick() {
    Party& enemies = m_run.battle->field.enemies;
    if (!m_hasBegun) {
        beginTurn();
    }
    if (!enemies.all(standsStill) || enemies.find(isAboutToAttack)) {
        return;
    }
    if (Actor* next = enemies.find(mayAttack)) {
        attack(*next);
    }
}

void QuestEnemyAI::beginTurn() {
    m_hasBegun = true;
    m_run.battle->field.enemies.each([this](Actor& enemy) {
        if (enemy.enemyAI.attackTurns > 0) {
            --enemy.enemyAI.attackTurns;
        }
        enemy.status.actedThisTurn = false;
        if (enemy.enemyAI.attackTurns != 0) {
            giveUp(enemy);
        }
    });
}

void QuestEnemyAI::attack(Actor& enemy) {
    Actor* target = chooseAlly(*m_run.battle);
    CharacterScElm* character = m_run.elements->character(enemy);
    if (!target || !character) {
        giveUp(enemy);
        return;
    }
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
        return !enemy.isStanding() || enemy.status.actedThisTurn;
    };
    return m_hasBegun && battle.field.enemies.all(hasActed) && battle.allStopped(Team::Enemies);
}

bool QuestEnemyAI::hasPreemptiveAct() const {
    return false;
}

void QuestEnemyAI::startWave() {}

void QuestEnemyAI::hear(const FinishAttack& event) {
    if (event.attacker && event.attacker->team == Team::Enemies &&
        event.attacker->enemyAI.attackTurns == 0) {
        event.attacker->enemyAI.attackTurns = event.attacker->enemyAI.attackInterval;
    }
}

void QuestEnemyAI::hear(const FinishSkill& event) {}

void QuestEnemyAI::hear(const Revival& event) {
    m_hasBegun = false;
}

void QuestEnemyAI::hear(const TurnEnd& event) {
    m_hasBegun = false;
}

void QuestEnemyAI::hear(const WaveClear& event) {
    m_hasBegun = false;
}

}  // namespace Quest
