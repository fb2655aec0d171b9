/*
 * Slides one of two scenes sideways while both are drawn. onEnter() picks the moving scene and
 * starts the slide, update() steps it until it is done, and onExit() puts both scenes back in
 * place.
 */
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
    // Only a slide out with no scene before it gets here, as init() fails without a next one. It
    // is over at once, and m_slide stays null because no update is scheduled.
    if (!moving) {
        m_hasFinished = true;
        return;
    }
    const Point beside{getContentSize().width, 0};
    moving->setPosition(m_movesIn ? beside : Point());
    m_slide = MoveTo::create(m_duration, m_movesIn ? Point() : beside);
    m_slide->startWithTarget(moving);
    scheduleUpdate();
}

void Transition::update(float dt) {
    m_slide->step(dt);
    m_hasFinished = m_slide->isDone();
    if (m_hasFinished) {
        unscheduleUpdate();
    }
}

void Transition::onExit() {
    for (Scene* scene : {m_previous.get(), m_next.get()}) {
        if (scene) {
            // The slide may have been cut short or have left a scene beside the stage.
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
