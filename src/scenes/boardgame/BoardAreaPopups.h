#pragma once

#include <functional>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/MapGameEventDataManager.h"

class RZNormalScene;
namespace engine {
class Node;
}

// What the player is told of an area while he chooses one.
namespace BoardAreaPopups {

// What is new on an area's plate: the old state is shown first, then it changes.
struct PlateChanges {
    bool isUnlocking = false;  // the area still looks locked
    int oldLap = 0;            // 0 for no change
    MapGameEventDataManager::BonusVoyages oldBonus = {};
};
// The plate with the area's name, boss and laps, beside the carousel.
engine::Node* createPlate(const BoardArea& area, const PlateChanges& changes);
// What awaits the player in the area; then he is asked whether to set sail.
void showWhatAwaits(RZNormalScene& screen, const BoardArea& area, const std::function<void()>& go);

}  // namespace BoardAreaPopups
