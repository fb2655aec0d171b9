#pragma once

#include <functional>
#include <string>

#include "scenes/map/MapEntry.h"

namespace engine {
class Node;
}

// What the next play costs: "Stamina: 5", or that the first time is free.
std::string nextStaminaText(const QuestInfo& quest);

engine::Node* createMapIcon(const MapEntry& entry);
// The plate with the title over the menu, about its middle. A quest's has a button that tells more.
engine::Node* createMapPlate(const MapEntry& entry,
                             std::function<void(const QuestInfo&)> showInformation);
