#pragma once

#include <functional>
#include <vector>

class CoopTopScene;
namespace engine {
class Node;
}

// Guides a new player from the event's top: to a captain for two, to the crews, and to his first
// departure. The server knows how far he is.
namespace CoopGuide {

struct Buttons {
    engine::Node* captains = nullptr;
    engine::Node* crews = nullptr;
    engine::Node* departure = nullptr;
};
// Does nothing for a player who has done it all, nor outside of the event's period.
void begin(CoopTopScene& screen, const Buttons& buttons);

}  // namespace CoopGuide
