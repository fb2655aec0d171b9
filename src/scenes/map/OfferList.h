#pragma once

#include <functional>
#include <vector>

#include "scenes/map/MapEntry.h"

class RZPopupWindow;

// All events that jewels open, in a popup for the screen to show: under the time that their
// schedule has left, each with its price.
struct OfferTaps {
    std::function<void(const MapEntry& offer)> open;
    std::function<void(const QuestInfo& quest)> showDetails;
    std::function<void()> close;
};
RZPopupWindow* createOfferList(const std::vector<MapEntry>& offers, const OfferTaps& taps);
