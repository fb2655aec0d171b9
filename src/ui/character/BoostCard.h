#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Node;
}

// Whom an event makes stronger, under what it says of them. Its frames are "frame.png" around all
// and "frame2.png" around the words.
engine::Node* createBoostCard(const std::string& description,
                              const std::vector<int64_t>& characterIds, const std::string& frame);
