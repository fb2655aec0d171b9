#pragma once

#include <optional>
#include <set>

namespace engine {
class Node;
}

// The characters who do something for the crew on its way, an icon for each.
class TrailHelpers {
public:
    // As they are now; whoever is new since the last time comes with a light. Null for nobody.
    engine::Node* createIcons();

private:
    std::optional<std::set<int>> m_seen;
};
