#pragma once

#include "engine/Node.h"
#include "engine/actions/Action.h"

// Fades a node with all that is below it. Every node of the tree gets the same opacity.
class RecursiveFade : public engine::IntervalAction {
public:
    // Without a root it is the node that the action runs on.
    static RecursiveFade* fadeIn(float duration, engine::Node* root = nullptr);
    static RecursiveFade* fadeOut(float duration, engine::Node* root = nullptr);

    bool init(float duration, bool isIn, engine::Node* root);
    void update(float t) override;
    RecursiveFade* copy() const override;

private:
    bool m_isIn = false;
    engine::Ref<engine::Node> m_root;
};
