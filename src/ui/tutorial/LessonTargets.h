#pragma once

#include <functional>
#include <memory>

#include "engine/Node.h"

class CharacterDataLite;
namespace rzlayout {
class Layout;
}

// Finds on a screen what a lesson points at.
namespace LessonTargets {

template <class Kind>
Kind* findBelow(const engine::Node& root) {
    for (engine::Node* const child : root.getChildren()) {
        if (auto* const found = dynamic_cast<Kind*>(child)) {
            return found;
        }
        if (auto* const found = findBelow<Kind>(*child)) {
            return found;
        }
    }
    return nullptr;
}

// The front one there.
engine::Node* findButtonAt(const engine::Node& root, const engine::Point& place);
// For the steps of a lesson over "root".
std::function<engine::Node*()> buttonAt(const engine::Node& root, const rzlayout::Layout& layout);
// In the screen's list of characters; nothing for null.
std::function<engine::Node*()> iconOf(const engine::Node& screen,
                                      const std::shared_ptr<const CharacterDataLite>& character);

}  // namespace LessonTargets
