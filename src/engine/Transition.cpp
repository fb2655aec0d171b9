#include "engine/Transition.h"

#include "engine/Actions.h"

namespace engine {

Transition* Transition::moveInFromRight(float duration, Scene* next) {
    return make<Transition>(duration, next, true);
}

Transition* Transition::moveOutToRight(float duration, Scene* next) {
    return make<Transition>(duration, next, false);
}

bool Transition::init(float duration, Scene* next, bool movesIn) {
    m_duration = duration;
    m_next = next;
    m_movesIn = movesIn;
    return next && Scene::init();
}

void Transition::onEnter() {
    Scene::onEnter();
    if (!m_next->isRunning()) {
        m_next->onEnter();
    }
    Scene* moving = m_movesIn ? m_next : m_previous;
    if (!moving) {
        m_hasFinished = true;
        return;
    }
    const Point beside{getContentSize().width, 0};
    moving->setPosition(m_movesIn ? beside : Point());
    m_slide = Sequence::create({MoveTo::create(m_duration, m_movesIn ? Point() : beside),
                                Call::create([this] { m_hasFinished = true; })});
    moving->runAction(m_slide);
}

void Transition::onExit() {
    for (Scene* scene : {m_previous.get(), m_next.get()}) {
        if (scene) {
            scene->stopAction(m_slide);
            scene->setPosition({});
        }
    }
    Scene::onExit();
}

void Transition::visit() {
    Scene* below = m_movesIn ? m_previous : m_next;
    Scene* above = m_movesIn ? m_next : m_previous;
    if (below) {
        below->visit();
    }
    if (above) {
        above->visit();
    }
}

}  // namespace engine
