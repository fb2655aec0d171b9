/*
 * Writes one opacity, worked out from the progress of the action, to a whole tree of nodes at each
 * step.
 */
#include "ui/animation/RecursiveFade.h"

#include "ui/util/NodeTree.h"

RecursiveFade* RecursiveFade::fadeIn(float duration, engine::Node* root) {
    return engine::make<RecursiveFade>(duration, true, root);
}

RecursiveFade* RecursiveFade::fadeOut(float duration, engine::Node* root) {
    return engine::make<RecursiveFade>(duration, false, root);
}

bool RecursiveFade::init(float duration, bool isIn, engine::Node* root) {
    m_isIn = isIn;
    m_root = root;
    return initWithDuration(duration);
}

void RecursiveFade::update(float t) {
    if (engine::Node* root = m_root ? m_root.get() : getTarget()) {
        // Halfway through either fade t is 0.5 and the opacity 127, as the cast drops the fraction
        // of 127.5.
        UtilityForKorvel::setAllOpacity(root, static_cast<uint8_t>(255 * (m_isIn ? t : 1 - t)));
    }
}

RecursiveFade* RecursiveFade::copy() const {
    return engine::make<RecursiveFade>(getDuration(), m_isIn, m_root.get());
}
