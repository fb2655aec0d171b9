#pragma once

#include <functional>
#include <vector>

#include "data/world/EventSign.h"
#include "engine/Node.h"

// The signboards of events at the left edge of a world map, one below the other, each with the time
// that its events have left. Null without any.
engine::Node* createEventSigns(const std::vector<EventSign>& signs,
                               const std::function<void(int areaId)>& chosen);
