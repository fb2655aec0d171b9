/*
 * Changes opacity and colour of engine nodes without knowing their types, by asking at run time
 * whether a node is an engine::Tintable. The recursive functions pass a small change to one shared
 * walk, depth first, which leaves the starting node untouched.
 */
#include "ui/util/NodeTree.h"

#include <algorithm>

#include "engine/Node.h"

namespace UtilityForKorvel {

namespace {

template <class Change>
void changeBelow(engine::Node* node, const Change& change) {
    if (!node) {
        return;
    }
    for (engine::Node* child : node->getChildren()) {
        if (auto* tintable = dynamic_cast<engine::Tintable*>(child)) {
            change(*tintable);
        }
        // Outside the test above, so a plain container that can't be tinted still lets the change
        // through to what it holds.
        changeBelow(child, change);
    }
}

}  // namespace

engine::Node* addChildAt(engine::Node* parent, engine::Node* child, const engine::Point& place,
                         const engine::Point& anchor, int tag) {
    child->setAnchorPoint(anchor);
    child->setPosition(place);
    parent->addChild(child, 0, tag);
    return child;
}

void setOpacity(engine::Node* node, uint8_t opacity) {
    // A null node gives a null cast and is passed over, like one without opacity.
    if (auto* tintable = dynamic_cast<engine::Tintable*>(node)) {
        tintable->setOpacity(opacity);
    }
}

void setAllOpacity(engine::Node* node, uint8_t opacity) {
    setOpacity(node, opacity);
    setOpacityRecursive(node, opacity);
}

void setOpacityRecursive(engine::Node* node, uint8_t opacity) {
    changeBelow(node, [opacity](engine::Tintable& child) { child.setOpacity(opacity); });
}

void setColorRecursive(engine::Node* node, const engine::Color3& color) {
    changeBelow(node, [&color](engine::Tintable& child) { child.setColor(color); });
}

void multiplicationColorRecursive(engine::Node* node, float factor) {
    const auto scaled = [factor](uint8_t channel) {
        // Held to 0 to 255 before the cast, since a float outside the range of uint8_t has no
        // defined conversion. The fraction is dropped: 101 * 0.5 gives 50.
        return static_cast<uint8_t>(std::clamp(channel * factor, 0.0f, 255.0f));
    };
    changeBelow(node, [&scaled](engine::Tintable& child) {
        const engine::Color3 color = child.getColor();
        child.setColor({scaled(color.r), scaled(color.g), scaled(color.b)});
    });
}

}  // namespace UtilityForKorvel
