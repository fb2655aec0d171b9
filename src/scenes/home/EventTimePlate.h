#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "framework/core/Clock.h"

namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// When an event ends, or the next one begins, on a plate of the adventure menu.
struct EventTimes {
    struct Period {
        int64_t startAt;
        int64_t endAt;
    };
    std::optional<Period> running;
    std::optional<Period> coming;
    // What it says when there is neither.
    std::string rest;
};

// At the layout's centre.
engine::Node* createEventTimePlate(const rzlayout::Layout& layout, const EventTimes& times);
