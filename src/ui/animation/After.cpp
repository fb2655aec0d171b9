/*
 * Queues a wait and a call as one sequence of actions on the node, which takes ownership of the
 * callback.
 */
#include "ui/animation/After.h"

#include "engine/Actions.h"
#include "engine/Node.h"

void after(engine::Node* node, float seconds, std::function<void()> then) {
    node->runAction(engine::Sequence::create(
        {engine::Delay::create(seconds), engine::Call::create(std::move(then))}));
}
