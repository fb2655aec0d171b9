/*
 * Finds a step's target by walking the node tree of the screen. buttonAt() and iconOf() return
 * functions that search anew at each call, so a target that appears later is still found.
 */
#include "ui/tutorial/LessonTargets.h"

#include "engine/MenuItem.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/Layout.h"

using engine::Node;

// A later sibling replaces an earlier hit, and a hit deeper down replaces its parent. Hidden nodes
// are skipped with all below them.
Node* LessonTargets::findButtonAt(const Node& root, const engine::Point& place) {
    Node* found = nullptr;
    for (Node* const child : root.getChildren()) {
        if (!child->isVisible()) {
            continue;
        }
        const bool isThere =
            dynamic_cast<engine::MenuItem*>(child) &&
            engine::Rect({}, child->getContentSize()).contains(child->convertToNodeSpace(place));
        if (isThere) {
            found = child;
        }
        if (Node* const below = findButtonAt(*child, place)) {
            found = below;
        }
    }
    return found;
}

// The root is held by reference and must outlive the returned function; the place is fixed now.
std::function<Node*()> LessonTargets::buttonAt(const Node& root, const rzlayout::Layout& layout) {
    return [&root, place = layout.getCenterPoint()] { return findButtonAt(root, place); };
}

std::function<Node*()> LessonTargets::iconOf(
    const Node& screen, const std::shared_ptr<const CharacterDataLite>& character) {
    return [&screen, character]() -> Node* {
        const auto* const box = findBelow<CharacterBoxLayer>(screen);
        return box && character ? box->findIcon(*character) : nullptr;
    };
}
