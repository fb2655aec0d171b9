#include "battle/characters/CharacterScElm.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/HitMarks.h"
#include "battle/characters/OrderSteps.h"
#include "battle/characters/Step.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

CharacterScElm::CharacterScElm(BattleRun& run, engine::Ref<Actor> actor)
    : BaseScreenElement(run), m_actor(std::move(actor)), m_motions(*m_actor) {
    m_actor->attackHitFrames = readHitMarks(*m_actor);
    place(m_motions.node(), characterDepth(m_actor->transform.currentY));
    beIdle();
}

CharacterScElm::~CharacterScElm() = default;

Battle& CharacterScElm::battle() const {
    return *m_run.battle;
}

void CharacterScElm::order(orders::Any order) {
    if (!m_actor->isStanding()) {
        return;
    }
    if (const auto* fall = std::get_if<orders::Fall>(&order)) {
        // The step that runs may be the one that orders it.
        m_fall = *fall;
        m_orders.clear();
        if (m_actor->team == Team::Enemies) {
            m_actor->status.actionState = ActionState::Dying;
        }
    } else if (!std::holds_alternative<orders::KnockBack>(order) || isIdle()) {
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
    if (const auto fall = std::exchange(m_fall, std::nullopt)) {
        m_steps.clear();
        m_stepStart = NOT_BEGUN;
        addStepsOf(*this, *fall);
    } else if (m_steps.empty() && !m_orders.empty()) {
        const orders::Any order = std::move(m_orders.front());
        m_orders.pop_front();
        addStepsOf(*this, order);
    }
    doStep();
    m_motions.followActor();
    m_node->setZOrder(static_cast<int>(characterDepth(m_actor->transform.currentY)));
    m_node->setVisible(isVisible() && m_actor->status.actionState != ActionState::Dead);
}

void CharacterScElm::doStep() {
    if (m_steps.empty()) {
        m_motions.next();
        return;
    }
    Step& step = *m_steps.front();
    if (m_stepStart == NOT_BEGUN) {
        m_stepStart = m_run.elements->tickCount();
        step.start();
    }
    if (m_run.elements->isPaused(m_stepStart)) {
        return;
    }
    if (!step.tick()) {
        m_steps.pop_front();
        m_stepStart = NOT_BEGUN;
        if (m_steps.empty() && m_actor->isStanding()) {
            beIdle();
        }
    }
    m_motions.next();
}

void CharacterScElm::show(Motion animation, Motion motion, bool repeats) {
    m_actor->motion = motion;
    m_motions.show(animation, repeats);
}

void CharacterScElm::beIdle() {
    show(Motion::Wait, Motion::Wait);
}

}  // namespace Quest
