/*
 * Moves a node's content size in a straight line from the size it has at the start to a given end.
 */
#include "ui/widgets/RZContentSizeTo.h"

#include "engine/Node.h"

RZContentSizeTo* RZContentSizeTo::create(float duration, const engine::Size& size) {
    return engine::make<RZContentSizeTo>(duration, size);
}

bool RZContentSizeTo::init(float duration, const engine::Size& size) {
    m_end = size;
    return initWithDuration(duration);
}

void RZContentSizeTo::startWithTarget(engine::Node* target) {
    IntervalAction::startWithTarget(target);
    // Read here and not at creation, as the node may have changed size by then.
    m_start = target->getContentSize();
}

void RZContentSizeTo::update(float t) {
    if (engine::Node* node = getTarget()) {
        // From width 100 to 200, t = 0.25 gives 125.
        node->setContentSize({m_start.width + (m_end.width - m_start.width) * t,
                              m_start.height + (m_end.height - m_start.height) * t});
    }
}

RZContentSizeTo* RZContentSizeTo::copy() const {
    return create(getDuration(), m_end);
}
