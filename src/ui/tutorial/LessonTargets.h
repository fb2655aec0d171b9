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

// The first of its kind, or of those who fit.
template <class Kind, class Fits>
Kind* findBelow(const engine::Node& root, const Fits& fits) {
    for (engine::Node* const child : root.getChildren()) {
        if (auto* const found = dynamic_cast<Kind*>(child); found && fits(*found)) {
            return found;
        }
        if (auto* const found = findBelow<Kind>(*child, fits)) {
            return found;
        }
    }
    return nullptr;
}
template <class Kind>
Kind* findBelow(const engine::Node& root) {
    return findBelow<Kind>(root, [](const Kind&) { return true; });
}

// The front one there.
engine::Node* findButtonAt(const engine::Node& root, const engine::Point& place);
// For the steps of a lesson over "root".
std::function<engine::Node*()> buttonAt(const engine::Node& root, const rzlayout::Layout& layout);
// In the screen's list of characters; nothing for null.
std::function<engine::Node*()> iconOf(const engine::Node& screen,
                                      const std::shared_ptr<const CharacterDataLite>& character);

}  // namespace LessonTargets
