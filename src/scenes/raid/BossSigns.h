#pragma once

#include <string>

#include "battle/data/RaidQuest.h"
#include "engine/Geometry.h"

namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// What plates, lists and cards show of a boss.
namespace BossSigns {

// His health in the colours of his attributes; the lower left corner lies at the node's place.
engine::Node* createGauge(const Quest::RaidBoss& boss, int ownEmblem);
// The attribute that he has with so much health. Null for none.
engine::Node* createEmblem(const Quest::RaidBoss& boss, int ownEmblem);
// The separator stands between groups of three digits.
std::string healthText(const Quest::RaidBoss& boss, char separator = 0);
// Glows when an item has raised it. It begins or ends at the node's place.
engine::Node* createLevel(int level, bool isRaised, bool endsHere);

// A rich line about the middle of the parent, as the layout says, moved up by so much.
void addLine(engine::Node* parent, const std::string& text, const rzlayout::Layout& layout,
             float up = 0);

}  // namespace BossSigns
