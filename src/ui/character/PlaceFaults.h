#pragma once

#include "data/deck/CrewDraft.h"

class RZCharacterIconSprite;
namespace engine {
class Node;
}

// How a list tells why somebody can't take a place in a crew.
namespace PlaceFaults {

void mark(RZCharacterIconSprite& icon, PlaceFault fault);
// Over the icon of whom the player has tapped, in a parent that lies at the screen's origin. It
// goes by itself. Null for what the mark tells already.
engine::Node* createBalloon(const RZCharacterIconSprite& icon, PlaceFault fault);

}  // namespace PlaceFaults
