#pragma once

namespace engine {
class Node;
}

// The event is over: who was best in the player's league.
namespace BoardLeaders {

engine::Node* create();

}  // namespace BoardLeaders
