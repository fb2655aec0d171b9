#include "battle/characters/CharacterScElm.h"

#include "battle/characters/Step.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

CharacterScElm::CharacterScElm(BattleRun& run, engine::Ref<Actor> actor)
    : BaseScreenElement(run), m_actor(std::move(actor)) {}

CharacterScElm::~CharacterScElm() = default;

void CharacterScElm::order(orders::Any order) {
    if (m_actor->isStanding()) {
        m_orders.push_back(std::move(order));
    }
}

void CharacterScElm::addStep(std::unique_ptr<Step> step) {
    m_steps.push_back(std::move(step));
}

void CharacterScElm::dropWaitingSteps() {
    m_steps.resize(std::min<size_t>(m_steps.size(), 1));
}

void CharacterScElm::tick() {
    if (m_steps.empty() && !m_orders.empty()) {
        const orders::Any order = std::move(m_orders.front());
        m_orders.pop_front();
        takeUp(order);
    }
    doStep();
}

void CharacterScElm::takeUp(const orders::Any& order) {}

void CharacterScElm::doStep() {
    if (m_steps.empty()) {
        return;
    }
    Step& step = *m_steps.front();
    if (m_stepStart < 0) {
        m_stepStart = m_run.elements->tickCount();
        step.start();
    }
    if (!m_run.elements->isPaused(m_stepStart) && !step.tick()) {
        m_steps.pop_front();
        m_stepStart = -1;
    }
}

}  // namespace Quest
