#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "data/errand/ErrandBook.h"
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
    int noticeId = 0;  // which tells all about it
};

// Those that end first come first.
std::vector<CurrentEvent> getCurrentEvents(int64_t now);

// A list of them, each with a button that leads there and one that tells more. Above them stand the
// errands that the player should do next, beginning with the one of that number.
struct CurrentEventTaps {
    std::function<void(const CurrentEvent&)> chosen;
    std::function<void(const CurrentEvent&)> explained;
    std::function<void(const Errand&)> challenged;
    std::function<void()> close;
    int priority = 0;
};
RZPopupWindow* createCurrentEventListPopup(const std::vector<CurrentEvent>& events,
                                           size_t firstErrand, const CurrentEventTaps& taps);
