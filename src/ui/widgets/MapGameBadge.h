#pragma once

namespace engine {
class Node;
}

// The badge that a player wears for his place in a league of the board game, as a node of the
// badges' usual size. Null for a place without one, as all are but the first of the top league.
engine::Node* createMapGameBadge(int league, int ranking, float scale);
