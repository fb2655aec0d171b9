#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/Director.h"
#include "engine/Node.h"
#include "ui/scene/LTSceneBaseScene.h"
#include "ui/scene/RZSceneBase.h"

// Shows it at once, in place of all that was there.
inline void runScreen(RZSceneBase* screen) {
    engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(screen));
}

// All of a kind below a node, in the order in which they are drawn. A single one is found by
// LessonTargets::findBelow.
template <class Kind>
std::vector<Kind*> findAll(const engine::Node& root) {
    std::vector<Kind*> found;
    for (engine::Node* const child : root.getChildren()) {
        if (auto* const match = dynamic_cast<Kind*>(child)) {
            found.push_back(match);
        }
        std::ranges::copy(findAll<Kind>(*child), std::back_inserter(found));
    }
    return found;
}
