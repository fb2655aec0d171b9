#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "ui/scene/WaysOut.h"

class RZPopupWindow;

// What is held now, as the notices tell.
struct CurrentEvent {
    std::string title;
    std::string banner;
    int64_t endAt = 0;
    WayOut way = WayOut::QuestMap;
};

// Those that end first come first.
std::vector<CurrentEvent> getCurrentEvents(int64_t now);

// A list of them, each with a button that leads there.
RZPopupWindow* createCurrentEventListPopup(const std::vector<CurrentEvent>& events,
                                           const std::function<void(WayOut)>& chosen,
                                           const std::function<void()>& close, int priority);
