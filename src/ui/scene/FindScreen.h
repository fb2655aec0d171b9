#pragma once

#include "ui/scene/RZSceneBase.h"

// The screen that a node lies in; null when it lies in none.
inline RZSceneBase* findScreen(engine::Node* node) {
    while (node && !dynamic_cast<RZSceneBase*>(node)) {
        node = node->getParent();
    }
    return static_cast<RZSceneBase*>(node);
}
