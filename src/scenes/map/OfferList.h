#pragma once

#include <functional>
#include <vector>

#include "scenes/map/MapEntry.h"
#include "ui/popup/Popup.h"

// All events that jewels open: under the time that their schedule has left, each with its price.
struct OfferTaps {
    std::function<void(const MapEntry& offer)> open;
    std::function<void(const QuestInfo& quest)> showDetails;
};
Popup createOfferList(const std::vector<MapEntry>& offers, const OfferTaps& taps);
