/*
 * Ties an element's visibility and end to one node: the two place() overloads choose the field or
 * screen layer and pass the depth on as child order, and placeIn() swaps the old node for the new.
 */
#include "battle/elements/BaseScreenElement.h"

#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {

BaseScreenElement::~BaseScreenElement() {
    if (m_node) {
        m_node->removeFromParent();
    }
}

void BaseScreenElement::setVisible(bool isVisible) {
    m_isVisible = isVisible;
    if (m_node) {
        m_node->setVisible(isVisible);
    }
}

void BaseScreenElement::place(engine::Node* node, FieldDepth depth) {
    placeIn(m_run.elements->fieldLayer(), node, static_cast<int>(depth));
}

void BaseScreenElement::place(engine::Node* node, ScreenDepth depth) {
    placeIn(m_run.elements->screenLayer(), node, static_cast<int>(depth));
}

void BaseScreenElement::placeIn(engine::Node& layer, engine::Node* node, int depth) {
    if (m_node) {
        m_node->removeFromParent();
    }
    m_node = node;
    if (node) {
        // A new node takes over the stored visibility, so setVisible() also works before place().
        node->setVisible(m_isVisible);
        layer.addChild(node, depth);
    }
}

}  // namespace Quest
