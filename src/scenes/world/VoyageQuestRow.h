#pragma once

#include <string>

struct VoyageQuest;
namespace engine {
class Node;
}

// A quest in the list of a voyage's island.
struct VoyageQuestRow {
    engine::Node* node;
    engine::Node* button;  // null while the quest before it isn't cleared

    static VoyageQuestRow create(const VoyageQuest& quest, const std::string& questBefore);
};
