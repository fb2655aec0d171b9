#pragma once

#include <string>

#include "data/deck/Deck.h"
#include "engine/Geometry.h"
#include "text/FontCodes.h"

class RZNormalScene;
enum class ArenaKind;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// The player's crew in use at the lower edge of a list of opponents, with how strong it is and what
// else is told of him under a caption.
engine::Node* createOwnCrewIcons(const rzlayout::Layout& caption, const std::string& standing,
                                 FontCodes::FONT_PATTERN pattern);

// Which of the player's crews a card shows before a fight.
void addCrewNumber(engine::Node& card, const engine::Point& middle, size_t index, size_t count);

// A close look at somebody who fights against the player. Some rules hold only for the crew with
// the leader of a grand party.
void showOpponentsMember(RZNormalScene& screen, ArenaKind kind, const DeckCharacter& member,
                         bool hasLeader = false);
void showOwnMember(RZNormalScene& screen, ArenaKind kind, const DeckCharacter& member,
                   bool isOnTrail);
