#include "battle/flow/QuestEnemyAI.h"

#include "battle/flow/BattleRun.h"

namespace Quest {

QuestEnemyAI::QuestEnemyAI(BattleRun& run) : m_run(run) {
    m_run.events->addListener<FinishAttack>(this);
    m_run.events->addListener<FinishSkill>(this);
    m_run.events->addListener<Revival>(this);
    m_run.events->addListener<TurnEnd>(this);
    m_run.events->addListener<WaveClear>(this);
}

bool QuestEnemyAI::tick() {
    return true;
}

bool QuestEnemyAI::hasPreemptiveAct() const {
    return false;
}

void QuestEnemyAI::startWave() {}

void QuestEnemyAI::hear(const FinishAttack& event) {}

void QuestEnemyAI::hear(const FinishSkill& event) {}

void QuestEnemyAI::hear(const Revival& event) {}

void QuestEnemyAI::hear(const TurnEnd& event) {}

void QuestEnemyAI::hear(const WaveClear& event) {}

}  // namespace Quest
