/*
 * Keeps a layer's registration with the touch dispatcher in step with its settings and its time on
 * the stage. Settings changed off the stage are just stored, and onEnter registers with whatever
 * they are then. On the stage a change removes the layer and, if touches are enabled, registers it
 * anew; onExit removes it.
 */
#include "engine/Layer.h"

#include "engine/Director.h"

namespace engine {

Layer* Layer::create() {
    return make<Layer>();
}

Layer::Layer() {
    setAnchorIgnored(true);
    Node::setAnchorPoint({0.5f, 0.5f});
}

bool Layer::init() {
    setContentSize(Director::instance().getWindowSize());
    return true;
}

// Setting the same value again must do nothing, since registering afresh drops the touches already
// claimed.
void Layer::setTouchEnabled(bool isEnabled) {
    if (m_isTouchEnabled != isEnabled) {
        m_isTouchEnabled = isEnabled;
        registerAgain();
    }
}

void Layer::setTouchMode(TouchMode mode) {
    if (m_touchMode != mode) {
        m_touchMode = mode;
        registerAgain();
    }
}

void Layer::setTouchPriority(int priority) {
    if (m_touchPriority != priority) {
        m_touchPriority = priority;
        registerAgain();
    }
}

void Layer::registerAgain() {
    if (!isRunning()) {
        return;
    }
    // Removed before it is added, so that the old mode and priority do not stay registered beside
    // the new ones.
    TouchDispatcher::instance().remove(this);
    forgetTouches();
    if (m_isTouchEnabled) {
        registerWithTouchDispatcher();
    }
}

void Layer::registerWithTouchDispatcher() {
    if (m_touchMode == TouchMode::AllTouches) {
        TouchDispatcher::instance().addAllTouches(this, m_touchPriority);
    } else {
        TouchDispatcher::instance().addOneByOne(this, m_touchPriority, true);
    }
}

void Layer::onEnter() {
    // Before the children, which then come first among equal priorities.
    if (m_isTouchEnabled) {
        registerWithTouchDispatcher();
    }
    Node::onEnter();
}

void Layer::onExit() {
    TouchDispatcher::instance().remove(this);
    Node::onExit();
    forgetTouches();
}

}  // namespace engine
