/*
 * Actions that do their whole work in update(), whatever t is: they show or hide the node or call
 * a function.
 */
#include "engine/actions/InstantActions.h"

#include "engine/Node.h"

namespace engine {

Show* Show::create() {
    return make<Show>();
}

void Show::update(float t) {
    getTarget()->setVisible(true);
}

Hide* Hide::create() {
    return make<Hide>();
}

void Hide::update(float t) {
    getTarget()->setVisible(false);
}

Call* Call::create(std::function<void()> function) {
    return createWithNode([function = std::move(function)](Node*) { function(); });
}

Call* Call::createWithNode(Function function) {
    return make<Call>(std::move(function));
}

bool Call::init(Function function) {
    m_function = std::move(function);
    // An empty function makes init() fail, because calling one in update() would throw.
    return m_function != nullptr;
}

void Call::update(float t) {
    m_function(getTarget());
}

}  // namespace engine
