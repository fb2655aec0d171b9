#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Node;
}

// Whom an event makes stronger, under what it says of them. Its frames are "frame.png" around all
// and "frame2.png" around the words.
struct BoostCard {
    std::string description;
    std::vector<int64_t> characterIds;
    std::string frame;
    const char* line = "common_line_rope_l.png";  // under the words
    float iconScale = 1;
    std::string promotion = {};  // below them all
};
engine::Node* createBoostCard(const BoostCard& card);
