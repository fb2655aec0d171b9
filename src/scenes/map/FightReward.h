#pragma once

namespace engine {
class Node;
}
struct MapEntry;

// What the first win of a fight in the colosseum brings: a badge that tells more while a finger
// rests on it.
namespace FightReward {

// The badge, with its origin in the middle; null when there is nothing to win.
engine::Node* create(const MapEntry& fight, int buttonPriority);

}  // namespace FightReward
