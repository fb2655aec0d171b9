#pragma once

#include <functional>

#include "data/boardgame/BoardAreas.h"

class RZNormalScene;
namespace engine {
class Node;
}

// What the selection of areas tells of one.
namespace BoardAreaPopups {

// Its plate, beside the carousel. A lap that has changed since "oldLap" turns from the old number
// to the new one; 0 for none.
engine::Node* createPlate(const BoardArea& area, int oldLap);
// What awaits the player there; then he is asked whether to set sail.
void showWhatAwaits(RZNormalScene& screen, const BoardArea& area, const std::function<void()>& go);

}  // namespace BoardAreaPopups
