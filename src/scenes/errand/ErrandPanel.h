#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Node;
}

// A picture in nine parts, which can be tapped. Each shows its second picture once its errand is
// done; places count from 1, row by row from the top left.
engine::Node* createErrandPanel(const std::string& before, const std::string& after,
                                const std::vector<int>& openPlaces, int touchPriority,
                                const std::function<void(int place)>& tapped);
