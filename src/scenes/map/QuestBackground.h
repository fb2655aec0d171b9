#pragma once

namespace engine {
class Node;
}
namespace Quest {
struct QuestChoice;
}

// What lies, dimmed, behind the screens that lead from a map into a battle. Voyages have no area's
// picture.
engine::Node* createQuestBackground(const Quest::QuestChoice& choice, int subBgId);
