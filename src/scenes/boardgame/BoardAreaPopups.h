#pragma once

#include <functional>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/MapGameEventDataManager.h"

class RZNormalScene;
namespace engine {
class Node;
}

// What the selection of areas tells of one.
namespace BoardAreaPopups {

// What the plate turns from old to new.
struct PlateChanges {
    bool isUnlocking = false;  // still looks locked
    int oldLap = 0;            // none
    MapGameEventDataManager::BonusVoyages oldBonus = {};
};
// Its plate, beside the carousel.
engine::Node* createPlate(const BoardArea& area, const PlateChanges& changes);
// What awaits the player there; then he is asked whether to set sail.
void showWhatAwaits(RZNormalScene& screen, const BoardArea& area, const std::function<void()>& go);

}  // namespace BoardAreaPopups
