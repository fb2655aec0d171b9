#include "battle/flow/QuestLogic.h"

#include <algorithm>

#include "battle/flow/BattleRun.h"

namespace Quest {

QuestLogic::QuestLogic(BattleRun& run) : m_run(run), m_visits{{DirectorState::Initialized}} {
    m_run.events->addListener<FinishSkill>(this);
    m_run.events->addListener<Revival>(this);
}

void QuestLogic::start() {
    enter(DirectorState::StartTips);
}

void QuestLogic::tick() {
    ++m_visits.back().ticks;
}

void QuestLogic::enter(DirectorState state) {
    m_visits.assign(1, {state});
}

void QuestLogic::interrupt(DirectorState interlude) {
    const auto isSame = [interlude](const Visit& visit) { return visit.state == interlude; };
    if (std::none_of(m_visits.begin(), m_visits.end(), isSame)) {
        m_visits.push_back({interlude});
    }
}

void QuestLogic::endInterlude() {
    if (m_visits.size() > 1) {
        m_visits.pop_back();
        m_visits.back().ticks = 0;
    }
}

void QuestLogic::delay(int ticks) {
    m_delay = std::max(m_delay, ticks);
}

void QuestLogic::delayTurn(int ticks) {
    m_turnDelay = std::max(m_turnDelay, ticks);
}

int QuestLogic::show(const Outcome& outcome) {
    return 0;
}

void QuestLogic::leave() {}

void QuestLogic::hear(const FinishSkill& event) {}

void QuestLogic::hear(const Revival& event) {}

}  // namespace Quest
