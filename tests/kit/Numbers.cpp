/*
 * Searches depth first for a label whose whole text equals the digits. A hidden node rules out
 * everything below it, but the parents of the first node aren't asked.
 */
#include "tests/kit/Numbers.h"

#include "engine/AtlasLabel.h"

const engine::AtlasLabel* findNumber(const engine::Node& node, const std::string& digits) {
    if (!node.isVisible()) {
        return nullptr;
    }
    const auto* const label = dynamic_cast<const engine::AtlasLabel*>(&node);
    if (label && label->getString() == digits) {
        return label;
    }
    for (const engine::Node* const child : node.getChildren()) {
        if (const engine::AtlasLabel* const found = findNumber(*child, digits)) {
            return found;
        }
    }
    return nullptr;
}
