/*
 * Ties a node to the life of its element, and lets a shown skill hide and halt those elements that
 * don't go on during skills.
 */
#include "scenes/arenafight/FightElement.h"

#include "scenes/arenafight/FightView.h"

namespace arenafight {

FightElement::~FightElement() {
    if (m_node) {
        m_node->removeFromParent();
    }
}

void FightElement::tick() {
    const bool goesOn = !m_view.isSkillShown() || goesOnDuringSkills();
    if (m_node) {
        // Comes before move, which may still hide the node in the same tick.
        m_node->setVisible(goesOn);
    }
    if (goesOn) {
        move();
    }
}

void FightElement::placeOnField(engine::Node* node, int depth) {
    m_node = node;
    m_view.field().addChild(node, depth);
}

void FightElement::placeOnPanel(engine::Node* node, int depth) {
    m_node = node;
    m_view.panel().addChild(node, depth);
}

}  // namespace arenafight
