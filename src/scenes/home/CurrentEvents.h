#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "ui/scene/WaysOut.h"

class RZPopupWindow;

// What is held now, as the notices tell.
struct CurrentEvent {
    static constexpr int64_t ENDLESS = std::numeric_limits<int64_t>::max();

    std::string title;
    std::string banner;
    int64_t endAt = 0;  // ENDLESS for some
    WayOut way = WayOut::QuestMap;
    MapGoal goal = {};
};

// Those that end first come first.
std::vector<CurrentEvent> getCurrentEvents(int64_t now);

// A list of them, each with a button that leads there.
RZPopupWindow* createCurrentEventListPopup(const std::vector<CurrentEvent>& events,
                                           const std::function<void(const CurrentEvent&)>& chosen,
                                           const std::function<void()>& close, int priority);
