#pragma once

#include <string>

namespace engine {
class Node;
}
class TapAction;
namespace Quest {
struct QuestChoice;
}

// What lies, dimmed, behind the screens that lead from a map into a battle. Voyages have no area's
// picture.
engine::Node* createQuestBackground(const Quest::QuestChoice& choice, int subBgId);
// The title of these screens with its back button, which are blue on the board.
engine::Node* createQuestTitle(const Quest::QuestChoice& choice, const std::string& text,
                               const TapAction& back);
