#pragma once

#include <string>

#include "data/boardgame/BoardAreas.h"
#include "data/character/CharacterDataFactory.h"
#include "engine/Geometry.h"

namespace engine {
class Node;
}

// What the cards of the board's bosses have in common.
namespace BoardBossParts {

// Null for one who is newer than the master data; he has neither name nor picture.
CharacterDataFactory::Lite findCharacter(const BoardBoss& boss);
// The file of the sign for the boss's attribute; empty for none.
std::string getAttributeIcon(const BoardBoss& boss, const CharacterDataLite* character);
// Adds the number of laps in which the boss has grown; nothing before the first.
void addLap(engine::Node* parent, const engine::Point& place, int lapLevel);

}  // namespace BoardBossParts
