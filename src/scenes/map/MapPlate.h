#pragma once

#include <functional>

#include "scenes/map/MapEntry.h"

namespace engine {
class Node;
}

// What the buttons of a plate ask for.
struct PlateTaps {
    std::function<void(const QuestInfo&)> showInformation;
    // What the operators tell of an event.
    std::function<void(int noticeId)> showNotice;
};

// The title of an entry, over the strip, with what the player wants to know before he chooses it.
engine::Node* createMapPlate(const MapEntry& entry, const PlateTaps& taps);

// The text for the time left until "end"; empty for no end.
std::string leftTimeText(int64_t end);
// What the next play costs, or that the first win is free.
std::string nextStaminaText(const QuestInfo& quest);
