#pragma once

namespace engine {
class Node;
}

// The badge that a player of the board game's top league wears for a place in its ranking, as a
// node of the badges' usual size. Null for a place without one.
engine::Node* createMapGameBadge(int ranking, float scale);
